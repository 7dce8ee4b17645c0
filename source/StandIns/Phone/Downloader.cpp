/*
 * Takes packages from the game as JSON manifests, stores each manifest and downloads the files
 * that are needed, one at a time. The game's calls only fill the lists of files and messages; Run,
 * called in every frame, sends the messages, completes a download that is over and begins the
 * next. The game therefore hears of results through scene messages and not within its own call. A
 * package is finished once none of its files is waiting or being downloaded, even if some of them
 * failed.
 */
#include "StandIns/Phone/SceneMessage.h"

#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Foundation/Uri.h"
#include "GameServices/dlc/DownloadFolder.h"
#include "GameServices/dlc/HostsideDLCAdapter.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Web/WebRequest.h"

#include <deque>
#include <map>

namespace StandIns {

using gs::OptionalText;
using gs::dlc::DLCError;
using gs::dlc::DownloadFolder;

// Downloads the files of packages one by one, the urgent ones first, into the folder that it shares with the game. A
// file stays as it was until its new content has come whole.
class Downloader final : public gs::dlc::INativeDownloader, public Target {
public:
    Downloader() { FrameLoop::Current().AddStep(FramePhase::Update, Delegate(this, &Downloader::Run)); }
    ~Downloader() override { EndLife(); }

    void start(const std::string &dlcId, const OptionalText &json, int32_t priority, bool forceUpdate) override;
    void fetchManifest(const std::string &dlcId) override;
    OptionalText resolvePath(const std::string &pathname, bool dlcPriority) override;
    std::shared_ptr<const std::vector<std::string>> getDirectoryListing(const std::string &directory) override;
    void setFileDownloadPriority(const std::string &dlcId, const std::string &pathname, int32_t priority) override;

private:
    struct File {
        // Tells files apart in the queue: two packages may each have a file of the same name
        // waiting.
        std::pair<std::string, std::string> Key() const { return {dlcId, name}; }

        std::string dlcId;
        std::string name;
        std::string address;
        // The lowest number is downloaded first.
        int32_t priority;
    };

    // Called in every frame: tells the game what has happened, and begins the next download.
    void Run();
    void Queue(const std::string &dlcId, const Dictionary &manifest, int32_t priority, bool forceUpdate);
    void OnDownloaded(const File &file);
    bool IsRunning(const std::string &dlcId) const {
        return (current && current->dlcId == dlcId) || std::ranges::count(files, dlcId, &File::dlcId) > 0;
    }

    // Queues a message for the game: the method to call there, and its fields. Commas separate the fields, so commas
    // within a field become semicolons.
    void Tell(std::string method, const std::vector<OptionalText> &fields);
    void TellManifest(const std::string &dlcId);
    void TellManifestError(const std::string &dlcId, DLCError error, const std::string &message);
    void TellFile(const File &file);
    void TellFileError(const File &file, DLCError error, const std::string &message);

    // The id is escaped so that it stays a single file name: "a/b" becomes "a%2Fb.json" and opens
    // no folder of its own.
    static std::filesystem::path ManifestOf(const std::string &dlcId) {
        return DownloadFolder::Path() / ".manifests" / (Uri::EscapeDataString(dlcId) + ".json");
    }

    // Each entry is the method to call and its joined fields, in the order in which the game hears
    // them.
    std::deque<std::pair<std::string, std::string>> messages;
    // The files that are still to come, and the one that is being downloaded.
    std::vector<File> files;
    std::optional<File> current;
    // Belongs to current, but is kept when Run clears current, because OnDownloaded still reads
    // the response from it. The next download replaces it.
    std::unique_ptr<WebRequest> request;
};

// --- Packages ---

void Downloader::start(const std::string &dlcId, const OptionalText &json, int32_t priority, bool forceUpdate) {
    // Only a forced start may interrupt a package that is still running.
    if (IsRunning(dlcId) && !forceUpdate)
        return Tell("onDLCErrorEventReceived", {"event_dlc_init_error", "The package has been started already",
                                                ToText(int32_t(DLCError::ALREADY_STARTED_ERROR)), dlcId});
    Dictionary manifest = nullptr;
    try {
        manifest = DictionaryAt(Json::Parse(json.value_or("{}")).AsDictionary(), "manifest");
    } catch (const Error &error) {
        return TellManifestError(dlcId, DLCError::MANIFEST_JSON_ERROR, error.Message());
    }
    if (!DictionaryAt(manifest, "dlc"))
        return TellManifestError(dlcId, DLCError::MANIFEST_MISSING_ERROR, "The package has no manifest");
    // The manifest must be on disk before the game hears that it is ready, since the message
    // carries its path, and fetchManifest looks for the file alone.
    try {
        std::filesystem::create_directories(ManifestOf(dlcId).parent_path());
        WriteFile(ManifestOf(dlcId), Json::Stringify(manifest));
    } catch (const std::exception &error) {
        return TellManifestError(dlcId, DLCError::MANIFEST_IO_ERROR, error.what());
    }
    TellManifest(dlcId);
    // Matters for a forced start only, as otherwise none of the package's files can be waiting
    // here. A file that is being downloaded is no longer in the list, so it goes on.
    std::erase_if(files, [&](const File &file) { return file.dlcId == dlcId; });
    Queue(dlcId, DictionaryAt(manifest, "dlc"), priority, forceUpdate);
}

void Downloader::Queue(const std::string &dlcId, const Dictionary &manifest, int32_t priority, bool forceUpdate) {
    const std::string root = Lenient<std::string>(manifest, "contentUrl").value_or("");
    const Value entries = ValueAt(manifest, "files");
    for (const Value &entry : entries.IsList() ? entries.AsList() : List()) {
        const Dictionary fields = entry.IsDictionary() ? entry.AsDictionary() : nullptr;
        File file{dlcId, Lenient<std::string>(fields, "name").value_or(""), {}, priority};
        // An "urlname" is used as it stands. Otherwise, a "contentUrl" of "root" and the name
        // "a.png" give "root/a.png", and without a "contentUrl" the address is just the name.
        file.address =
            Lenient<std::string>(fields, "urlname").value_or(root.empty() ? file.name : root + "/" + file.name);
        // Only names that have a place get into the queue. OnDownloaded relies on this when it
        // uses the place without checking it.
        if (!DownloadFolder::PlaceOf(file.name)) {
            TellFileError(file, DLCError::METADATA_ERROR, "That is no name for a file");
        } else if (std::ranges::count(files, std::pair(dlcId, file.name), &File::Key) > 0) {
            // The manifest lists the file twice, since several popups use it. It is downloaded once.
        } else if (!forceUpdate && resolvePath(file.name, false)) {
            // A file that is already there is reported at once, whatever its content. Only a
            // forced start fetches it anew.
            TellFile(file);
        } else {
            files.push_back(file);
        }
    }
    // If nothing was queued, no download will end and let Run report the package as finished, so
    // it is reported here. This happens when all files are there already or the manifest lists
    // none.
    if (!IsRunning(dlcId))
        Tell("onDLCEventReceived", {"event_dlc_finished", dlcId});
}

// Asks the disk and not the queue, so a package that was started in an earlier run of the game is
// found too.
void Downloader::fetchManifest(const std::string &dlcId) {
    if (std::filesystem::exists(ManifestOf(dlcId)))
        TellManifest(dlcId);
    else
        TellManifestError(dlcId, DLCError::NOT_STARTED_ERROR, "The package has never been started");
}

void Downloader::setFileDownloadPriority(const std::string &dlcId, const std::string &pathname, int32_t priority) {
    // Takes effect when Run next picks a file. A download that has begun isn't interrupted.
    for (File &file : files) {
        if (file.dlcId == dlcId && file.name == pathname)
            file.priority = priority;
    }
}

// --- Files ---

OptionalText Downloader::resolvePath(const std::string &pathname, bool) {
    // The place depends on the name alone, not on a package, so a file that came with one package
    // is also found for another.
    const auto place = DownloadFolder::PlaceOf(pathname);
    // With an error code, a failing look at the disk counts as "no such file" instead of throwing
    // an exception into the game's call.
    std::error_code ignored;
    return place && std::filesystem::is_regular_file(*place, ignored) ? OptionalText(place->string()) : OptionalText();
}

std::shared_ptr<const std::vector<std::string>> Downloader::getDirectoryListing(const std::string &directory) {
    const auto place = DownloadFolder::PlaceOf(directory);
    std::error_code ignored;
    // An unknown directory gives null, while an existing but empty one gives an empty list.
    if (!place || !std::filesystem::is_directory(*place, ignored))
        return nullptr;
    const auto names = std::make_shared<std::vector<std::string>>();
    for (const auto &entry : std::filesystem::directory_iterator(*place))
        names->push_back(entry.path().filename());
    // The iterator gives the names in no particular order. Those of subdirectories are among them,
    // but not what these contain.
    std::ranges::sort(*names);
    return names;
}

void Downloader::Run() {
    // The queue is tested anew each time, so a message that is added while another is being sent
    // still goes out in this frame.
    for (; !messages.empty(); messages.pop_front()) {
        const auto [method, argument] = messages.front();
        SceneMessage::Send(std::string(ReceiverName), method, argument);
    }
    if (current && request->IsOver()) {
        // Clears current first, so that IsRunning below counts only the files still waiting. After
        // the last one, it returns false and the package is finished. The messages queued here go
        // out in the next frame, as the loop above is done.
        const File file = *std::exchange(current, std::nullopt);
        OnDownloaded(file);
        if (!IsRunning(file.dlcId))
            Tell("onDLCEventReceived", {"event_dlc_finished", file.dlcId});
    }
    if (current || files.empty())
        return;
    // Among equal priorities the first wins, which keeps the order of the manifest: with
    // priorities 1, 0, 0 the second file comes next. It is copied before erase makes the iterator
    // invalid.
    const auto next = std::ranges::min_element(files, {}, &File::priority);
    current = *next;
    files.erase(next);
    request = std::make_unique<WebRequest>("GET", current->address);
    request->Send();
}

void Downloader::OnDownloaded(const File &file) {
    // Any code but 200 leaves the file on disk untouched. The file isn't tried again, and Run goes
    // on with the next.
    if (request->ResponseCode() != 200)
        return TellFileError(file,
                             request->ResponseCode() == 404 ? DLCError::FILE_NOT_FOUND_ERROR : DLCError::GENERAL_ERROR,
                             request->Error());
    const std::filesystem::path place = *DownloadFolder::PlaceOf(file.name);
    try {
        // A name may contain folders, such as "ui/a.png", and these must exist before the file is
        // written.
        std::filesystem::create_directories(place.parent_path());
        WriteFile(place, request->Body());
    } catch (const std::exception &error) {
        // Every failure to write is reported as a lack of space, with the actual reason in the
        // message.
        return TellFileError(file, DLCError::NO_SPACE_ERROR, error.what());
    }
    TellFile(file);
}

// --- Messages to the game ---

void Downloader::Tell(std::string method, const std::vector<OptionalText> &fields) {
    std::vector<std::string> texts;
    for (const OptionalText &field : fields)
        texts.push_back(field ? Replace(*field, ",", ";") : std::string(NoText));
    messages.emplace_back(std::move(method), Join(",", texts));
}

void Downloader::TellManifest(const std::string &dlcId) {
    const std::filesystem::path place = ManifestOf(dlcId);
    Tell("onDLCFileEventReceived", {"event_dlc_manifest_ready", place.filename(), place.string(), dlcId});
}

void Downloader::TellManifestError(const std::string &dlcId, DLCError error, const std::string &message) {
    // The two missing fields hold the places of the file's name and path, so that message, error
    // and package stand where TellFileError puts them.
    Tell("onDLCFileErrorEventReceived", {"event_dlc_manifest_error", {}, {}, message, ToText(int32_t(error)), dlcId});
}

void Downloader::TellFile(const File &file) {
    Tell("onDLCFileEventReceived", {"event_dlc_file_ready", file.name, resolvePath(file.name, false), file.dlcId});
}

void Downloader::TellFileError(const File &file, DLCError error, const std::string &message) {
    Tell("onDLCFileErrorEventReceived",
         {"event_dlc_file_error", file.name, {}, message, ToText(int32_t(error)), file.dlcId});
}

class DownloaderFactory final : public gs::dlc::IDLCFactory {
public:
    // Each instance has its own queue and its own step in the frame loop.
    std::shared_ptr<gs::dlc::INativeDownloader> createInstance() override { return std::make_shared<Downloader>(); }

    static void Describe(TypeDescription<DownloaderFactory> type) { type.Interface<IDLCFactory>(); }
};
DESCRIBED_TYPE(DownloaderFactory, gs::dlc::IDLCFactory::ClassName)

}
