#pragma once

#include "Foundation/Errors.h"

namespace gs::msgpack {

// A value that cannot be written or read as what it is asked to be.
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
