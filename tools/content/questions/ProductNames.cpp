#include "ProductNames.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

static constexpr const char* namesOfProducts[] = {"maths", "english", "tables", "spelling"};

std::string ProductName(CurriculumProduct product) { return namesOfProducts[int(product) - 1]; }

std::vector<CurriculumProduct> ProductsNamed(const std::string& names) {
  std::vector<CurriculumProduct> products;
  std::istringstream words(names);
  for (std::string name; words >> name;) {
    auto found = std::ranges::find(namesOfProducts, name);
    if (found == std::end(namesOfProducts))
      throw std::runtime_error("there is no product called \"" + name + "\", only maths, english, tables and spelling");
    products.push_back(CurriculumProduct(found - namesOfProducts + 1));
  }
  return products;
}
