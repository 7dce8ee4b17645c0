#pragma once

#include "CommonSdk/Utils/APIError.h"

namespace gs {

// The error of the game-services client.
class APIError : public Kelvane::CommonSdk::CodedError {
    using CodedError::CodedError;
};

}
