#pragma once

#include "Foundation/Errors.h"

namespace Kelvane::ClubsSdk {

// One that says in its own words what is missing.
class MissingArgument final : public ArgumentMissingError {
public:
    MissingArgument(std::string_view parameterName, std::string message) : ArgumentMissingError(parameterName) {
        SetMessage(std::move(message));
    }
};

}
