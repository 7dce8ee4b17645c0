#pragma once

#include "CommonSdk/Utils/APIError.h"

namespace gs::quest {

// A day or week that no calendar has, or a rule that is too large to expand.
class DateTimeError : public Kelvane::CommonSdk::CodedError {
public:
    using CodedError::CodedError;
    DateTimeError() : CodedError("DateTime Error") {}
};

}
