/*
 * Derives the failures of archive reading from one type, so that a handler for ZipException
 * catches damaged data and a wrong checksum alike.
 */
#pragma once

#include "Foundation/Errors.h"

namespace gs::zip {

// An archive that cannot be read.
class ZipException : public Error {
    using Error::Error;
};
class BadReadException : public ZipException {
    using ZipException::ZipException;
};
class BadCrcException : public ZipException {
    using ZipException::ZipException;
};
class BadStateException : public ZipException {
    using ZipException::ZipException;
};

}
