#pragma once

#include "Engine/UI/Desktop/LogOptions.h"
#include "Foundation/Describe.h"

namespace LevelEditor {

class IPexlarConfig;

// The result of an operation of the workbench: what was being done, what went wrong, and data.
class PexlarError {
public:
    enum class ErrorContext : int32_t {
        None,
        InvokeFunction,
        BoardResize,
        RemoveElement,
        AddElement,
        EditElement,
        AddAsset,
        DeleteAsset,
        DuplicateAsset,
        RenameAsset,
        LevelConversion,
        AssetValidation,
        EpisodeDistribution
    };
    enum class ErrorType : int32_t {
        NoError,
        Warning,
        Exception,
        NoDelta,
        GridSizeOutOfRange,
        InvalidPosition,
        NoObjectExists,
        InvalidPickedObject,
        NoTileExists,
        TileExists,
        InvalidFilename,
        CannotDuplicateObject,
        IllegalOperationOnSubAsset,
        Uninitialized,
        Unsupported,
        TransportException,
        NoResourcesFound
    };

    PexlarError(ErrorContext context = ErrorContext::None, ErrorType type = ErrorType::NoError, Value data = {})
        : errorContext(context), errorType(type), data(std::move(data)) {}

    ErrorContext errorContext;
    ErrorType errorType;
    // The error message, the result of a called function, or other data of the operation.
    Value data;
    Value optData;

    bool NoError() const { return errorType == ErrorType::NoError; }
    // Removes the error and its data. The context and optData stay.
    void Clear();
    void SetException(std::string_view message, ErrorType type = ErrorType::Exception, Value optionalData = {});
    Norvex::InfoType ToConsoleErrorType() const;
    // Returns the text of the error; empty if there was none. With forceShowData, also returns the text of a success.
    std::string ErrorMessage(bool forceShowData = false) const;
    void ShowNotification(IPexlarConfig &config, bool forceShowData = false) const;

    static void Describe(TypeDescription<PexlarError> type);
};

}
