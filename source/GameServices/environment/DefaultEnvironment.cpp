/*
 * Keeps the startup settings of one client and derives from their optional "identifier" the names,
 * directories and messages that belong to it; without an identifier, these pass through unchanged.
 */
#include "GameServices/environment/DefaultEnvironment.h"

#include "Foundation/Describe.h"
#include "GameServices/data/Data.h"

namespace gs::environment {

void DefaultEnvironment::Init(const Dictionary &info) {
    if (startupInfo)
        throw APIError("DefaultEnvironment has already been initialized");
    startupInfo = info;
    identifier = data::Data::Opt<OptionalText>(info, "identifier", std::nullopt);
}

const Dictionary &DefaultEnvironment::StartupInfo() const {
    if (!startupInfo)
        throw APIError("startupInfo not set");
    return startupInfo;
}

// A missing name stays missing, even with an identifier. With identifier "b", "save" becomes
// "save-b".
OptionalText DefaultEnvironment::Qualify(const OptionalText &name) const {
    return name && identifier ? Format("{0}-{1}", name, identifier) : name;
}

std::filesystem::path DefaultEnvironment::QualifyPath(const std::filesystem::path &path) const {
    // An empty path is returned as it is; joined with the identifier, it would name a directory
    // relative to the working directory.
    if (path.empty() || !identifier)
        return path;
    const std::filesystem::path own = path / *identifier;
    // An error needs no handling here, as writing into the directory will fail, too.
    std::error_code ignored;
    create_directories(own, ignored);
    return own;
}

std::string DefaultEnvironment::QualifyMessage(std::string_view message) const {
    return identifier ? Format("****** {0} ******: {1}", identifier, message) : std::string(message);
}

void DefaultEnvironment::Describe(TypeDescription<DefaultEnvironment>) {}
DESCRIBED_TYPE(DefaultEnvironment, "gs.environment.DefaultEnvironment")

}
