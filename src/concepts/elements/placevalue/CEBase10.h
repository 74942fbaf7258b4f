// A number up to 499, shown as base-ten blocks: flats, rods and cubes.
#pragma once

#include "concepts/elements/BuiltInElementLayout.h"
#include "concepts/elements/placevalue/TCETable.h"

class CEBase10 : public TCETable {
 public:
  std::string Type() const override { return ConceptConstants::elementBase10; }

 protected:
  void UpdateTable() override;
  bool IsButtonActive(size_t column) const override;
};

class CLBase10 : public BuiltInElementLayout {
 public:
  Ref<CEBase10> base10;

  FIELDS(base10)

 protected:
  Element& Own() const override { return *base10; }
};
