#include "ProductNames.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <ranges>
#include <sstream>
#include <stdexcept>

namespace {

struct NamedProduct {
  CurriculumProduct product;
  const char *name, *documentSuffix;
};
constexpr NamedProduct namedProducts[] = {{CurriculumProduct::Maths, "maths", "Maths"},
                                          {CurriculumProduct::English, "english", "English"},
                                          {CurriculumProduct::Tables, "tables", "Tables"},
                                          {CurriculumProduct::Spelling, "spelling", "Spell"}};

const NamedProduct& Find(CurriculumProduct product) {
  return *std::ranges::find(namedProducts, product, &NamedProduct::product);
}

}  // namespace

std::string ProductName(CurriculumProduct product) { return Find(product).name; }
std::string DocumentSuffix(CurriculumProduct product) { return Find(product).documentSuffix; }

CurriculumProduct ProductNamed(const std::string& name) {
  const auto found = std::ranges::find(namedProducts, name, &NamedProduct::name);
  if (found != std::end(namedProducts)) return found->product;

  const auto knownNames = namedProducts | std::views::transform(&NamedProduct::name);
  throw std::runtime_error(
      fmt::format("there is no product called \"{}\", only these: {}", name, fmt::join(knownNames, ", ")));
}

std::vector<CurriculumProduct> ProductsNamed(const std::string& names) {
  std::vector<CurriculumProduct> products;
  std::istringstream words(names);
  for (std::string name; words >> name;) products.push_back(ProductNamed(name));
  return products;
}
