#pragma once

#include "GameServices/OptionalText.h"

#include <filesystem>

namespace gs::environment {

// What the client was started with. Where several clients run, their identifiers keep names and files apart.
class Environment {
public:
    virtual ~Environment() = default;

    virtual void Init(const Dictionary &info) = 0;
    // The client's own copy of the settings with which it was started.
    virtual const Dictionary &StartupInfo() const = 0;

    // Returns "name-identifier", or only the name if the client has no identifier.
    virtual OptionalText Qualify(const OptionalText &name) const = 0;
    // Returns a directory for this client below the given one, and creates it if necessary.
    virtual std::filesystem::path QualifyPath(const std::filesystem::path &path) const = 0;
    virtual std::string QualifyMessage(std::string_view message) const = 0;
};

}
