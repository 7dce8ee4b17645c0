#pragma once

#include "CommonSdk/Data/Fingerprint.h"
#include "CommonSdk/Data/Overlay.h"
#include "GameServices/APIError.h"

// The data trees of the game-services client: those of the common library, with errors of its own.
namespace gs::data {

class DataError : public Kelvane::CommonSdk::BasicDataError<APIError> {
    using BasicDataError::BasicDataError;
};

struct DataLibrary : Kelvane::CommonSdk::DataLibrary {
    using DataError = data::DataError;
    static void LogUnsupportedType(const std::string &message);
};
using Data = Kelvane::CommonSdk::BasicData<DataLibrary>;
using JSON = Kelvane::CommonSdk::BasicJSON<DataLibrary>;
using OverlayUtils = Kelvane::CommonSdk::BasicOverlayUtils<DataLibrary>;
using Kelvane::CommonSdk::AsyncOpResponse;
using Kelvane::CommonSdk::Fingerprint;

}
