/*
 * Keeps the outcome of an operation and turns it into text for the user. The data has two roles:
 * it is the result of a success, and after SetException the message of the failure. ErrorMessage
 * puts the context in front of the text, and ShowNotification passes that on only if it isn't
 * empty.
 */
#include "LevelEditor/Plugins/PexlarError.h"

#include "LevelEditor/Configuration/IPexlarConfig.h"

namespace LevelEditor {

using ErrorContext = PexlarError::ErrorContext;
using ErrorType = PexlarError::ErrorType;

// The context stays, so the object can be used again for the same kind of operation.
void PexlarError::Clear() {
    errorType = ErrorType::NoError;
    data = {};
}

void PexlarError::SetException(std::string_view message, ErrorType type, Value optionalData) {
    errorType = type;
    // The message replaces a result that was stored before; further details belong in optData.
    data = message;
    optData = std::move(optionalData);
}

Norvex::InfoType PexlarError::ToConsoleErrorType() const {
    if (NoError())
        return Norvex::InfoType::None;
    // Only an Exception is shown as an error; every other failure, TransportException included,
    // becomes a warning.
    return errorType == ErrorType::Exception ? Norvex::InfoType::Error : Norvex::InfoType::Warning;
}

static std::string TextOf(ErrorType type, const Value &data) {
    // Null data gives an empty text. The conversion happens only in the cases that use it.
    const auto dataText = [&] { return data.IsNull() ? std::string() : Convert<std::string>(data); };
    switch (type) {
    case ErrorType::Warning:
        return "Warning: " + dataText();
    case ErrorType::Exception:
        return "Exception: " + dataText();
    case ErrorType::NoDelta:
        return "No delta provided";
    case ErrorType::GridSizeOutOfRange:
        return "Grid size out of range";
    case ErrorType::InvalidPosition:
        return "Invalid position";
    case ErrorType::NoObjectExists:
        return "No object exists";
    case ErrorType::InvalidPickedObject:
        return "Invalid object picked";
    case ErrorType::NoTileExists:
        return "No tile exists";
    case ErrorType::TileExists:
        return "Tile exists already";
    case ErrorType::InvalidFilename:
        return "Invalid file name";
    // Here data is an optional, more exact reason that replaces the standard text.
    case ErrorType::CannotDuplicateObject:
        return data.IsNull() ? "Can't duplicate this object type" : dataText();
    case ErrorType::IllegalOperationOnSubAsset:
        return "Illegal Op on Sub-Asset";
    case ErrorType::Uninitialized:
        return "Uninitialized";
    case ErrorType::Unsupported:
        return "Unsupported";
    // These have no text of their own. They are listed instead of using a default, so that
    // compilers can warn about a type that is missing here.
    case ErrorType::NoError:
    case ErrorType::TransportException:
    case ErrorType::NoResourcesFound:
        break;
    }
    return {};
}

std::string PexlarError::ErrorMessage(bool forceShowData) const {
    const std::string text = TextOf(errorType, data);
    // Without a standard text, the data is shown only on request and only if it is text, and then
    // without the context.
    if (text.empty())
        return forceShowData && data.IsText() ? std::string(data.AsText()) : "";
    // In the context InvokeFunction, an exception with "field not found" becomes "InvokeFunction:
    // Exception: field not found".
    return errorContext == ErrorContext::None ? text : Convert<std::string>(Value(errorContext)) + ": " + text;
}

void PexlarError::ShowNotification(IPexlarConfig &config, bool forceShowData) const {
    if (const std::string message = ErrorMessage(forceShowData); !message.empty())
        config.ShowNotify(message);
}

// Describes no members; the type is only made known by its name.
void PexlarError::Describe(TypeDescription<PexlarError> type) {}
DESCRIBED_TYPE(PexlarError, "LevelEditor.PexlarError")

DESCRIBED_ENUM(ErrorContext, "LevelEditor.PexlarError.ErrorContext", {"None", ErrorContext::None},
               {"InvokeFunction", ErrorContext::InvokeFunction}, {"BoardResize", ErrorContext::BoardResize},
               {"RemoveElement", ErrorContext::RemoveElement}, {"AddElement", ErrorContext::AddElement},
               {"EditElement", ErrorContext::EditElement}, {"AddAsset", ErrorContext::AddAsset},
               {"DeleteAsset", ErrorContext::DeleteAsset}, {"DuplicateAsset", ErrorContext::DuplicateAsset},
               {"RenameAsset", ErrorContext::RenameAsset}, {"LevelConversion", ErrorContext::LevelConversion},
               {"AssetValidation", ErrorContext::AssetValidation},
               {"EpisodeDistribution", ErrorContext::EpisodeDistribution})

}
