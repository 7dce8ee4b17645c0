#include "Hostside/Device/AppVersion.h"

#include "Foundation/ProcessState.h"

namespace Hostside {

namespace {

struct Version {
    std::string text = "1.0";
};
constinit ProcessWide<Version> version;

}

const std::string &AppVersion::Current() { return version.Get().text; }

void AppVersion::Set(std::string newVersion) { version.Get().text = std::move(newVersion); }

}
