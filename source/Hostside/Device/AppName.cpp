/*
 * Keeps one name for the whole process, which has a default until Set replaces it for later
 * readers.
 */
#include "Hostside/Device/AppName.h"

#include "Foundation/ProcessState.h"

namespace Hostside {

namespace {

struct ProductName {
    std::string text = "Tarrowby";
};
constinit ProcessWide<ProductName> productName;

}

const std::string &AppName::Current() { return productName.Get().text; }

void AppName::Set(std::string name) { productName.Get().text = std::move(name); }

}
