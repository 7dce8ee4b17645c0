#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"

#include <vector>

namespace gs::dlc {

class DLCException : public Error {
    using Error::Error;
};

enum class DLCError : int32_t {
    GENERAL_ERROR = -1,
    ALREADY_STARTED_ERROR = -2,
    CONFIG_ERROR = -3,
    METADATA_ERROR = -4,
    MANIFEST_MISSING_ERROR = -5,
    MANIFEST_IO_ERROR = -6,
    MANIFEST_JSON_ERROR = -7,
    NO_SPACE_ERROR = -8,
    NO_CONTEXT_ERROR = -9,
    NO_WIFI_ERROR = -10,
    NOT_STARTED_ERROR = -11,
    CHECKSUM_ERROR = -12,
    FILE_NOT_FOUND_ERROR = -13,
    // The last two errors come from the client itself.
    CONNECTION_ERROR = -112,
    TIMEOUT_ERROR = -113,
};

// A smaller number is more urgent.
struct DLCPriority {
    static constexpr int32_t PRIORITY_LOW = 5;
    static constexpr int32_t PRIORITY_MEDIUM = 0;
    static constexpr int32_t PRIORITY_HIGH = -5;
};

struct DLCEventArgs {
    OptionalText RelativePath;
    OptionalText AbsolutePath;
    OptionalText ErrorMessage;
    // A DLCError, or 0.
    int32_t ErrorCode = 0;
    std::string dlcId;
};

// Downloads packages of files to the device, and finds the downloaded files. A package is named by its id. Results
// arrive as events, on the main thread.
class DLC {
public:
    using Event = Signal<DLC, const DLCEventArgs &>;
    // The names of a directory's files; nullopt on platforms on which nothing is downloaded ahead.
    using Listing = std::optional<std::vector<std::string>>;

    static constexpr std::string_view DEFAULT_ID = "default";

    virtual ~DLC() = default;

    // The manifest says which files belong to the package: {"dlc": {"contentUrl": "", "files": [{"name": "a.png"}]}}.
    virtual void Start(const OptionalText &dlcID = {}, const Dictionary &manifest = nullptr, int32_t priority = 1,
                       bool forceUpdate = false) = 0;
    // Returns nullopt if the file is not on the device.
    virtual OptionalText ResolvePath(const std::string &pathname, bool dlcPriority = false) = 0;
    virtual Listing GetDirectoryListing(const std::string &directory) = 0;
    virtual void SetFileDownloadPriority(const std::string &pathname, int32_t priority,
                                         const std::string &dlcId = std::string(DEFAULT_ID)) = 0;
    virtual void FetchManifest(const std::string &dlcId = std::string(DEFAULT_ID)) = 0;

    Event InitError;
    Event ManifestReady;
    Event ManifestError;
    Event FileReady;
    Event FileError;
    Event DLCFinished;

protected:
    static void Raise(const Event &event, const DLCEventArgs &args) { event.Raise(args); }
};

}
