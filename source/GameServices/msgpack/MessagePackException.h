#pragma once

#include "Foundation/Errors.h"

namespace gs::msgpack {

// Thrown if a value can't be written or read as the type that was asked for.
class MessagePackException : public Error {
public:
    using Error::Error;
    MessagePackException() : Error("") {}
};

// A text, array or map that claims to be larger than the reader allows.
class SizeLimitException : public Error {
public:
    using Error::Error;
    SizeLimitException() : Error("") {}
};

// Thrown if no template can be made for a class.
class TemplateBuildException : public Error {
    using Error::Error;
};

}
