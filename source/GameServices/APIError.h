/*
 * A separate error type for gs, made with the constructors of CodedError.
 */
#pragma once

#include "CommonSdk/Utils/APIError.h"

namespace gs {

class APIError : public Kelvane::CommonSdk::CodedError {
    using CodedError::CodedError;
};

}
