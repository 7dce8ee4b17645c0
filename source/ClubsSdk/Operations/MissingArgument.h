/*
 * An ArgumentMissingError with a message of the caller's choice in place of the base's own.
 */
#pragma once

#include "Foundation/Errors.h"

namespace Kelvane::ClubsSdk {

class MissingArgument final : public ArgumentMissingError {
public:
    MissingArgument(std::string_view parameterName, std::string message) : ArgumentMissingError(parameterName) {
        SetMessage(std::move(message));
    }
};

}
