/*
 * Fetches pictures, decodes them into textures and records a status for each address, which
 * decides what happens next. updateFileCache downloads a file unless the disk cache has it; a
 * downloaded file is written to disk after a delay, and its texture is then dropped unless a popup
 * uses it. LoadFile marks a file as used and reads it back from disk if necessary, and unloadFile
 * reverses that. Results arrive later, through the status and the signals for loaded and failed
 * files.
 */
#include "GameServices/popup/FileCachePopupFactory.h"

#include "Foundation/Describe.h"
#include "GameServices/data/Data.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Web/WebRequest.h"

namespace gs::popup {

using cache::CacheEventArgs;

// The address without "http://" or "https://".
static std::string CacheKeyOf(std::string_view address) {
    for (const std::string_view scheme : {"http://", "https://"}) {
        if (address.starts_with(scheme))
            return std::string(address.substr(scheme.size()));
    }
    return std::string(address);
}

void FileCachePopupFactory::OnCreated() {
    Host()->SurviveSceneLoads();
    created = true;
}

PopupFactory &FileCachePopupFactory::init(system::SystemServices &newSystem, cache::CacheManager &newCache, dlc::DLC &,
                                          net::Network &) {
    system = &newSystem;
    cache = &newCache;
    return *this;
}

// --- The state of files ---

std::string FileCachePopupFactory::StatusOf(const std::string &address) const {
    const auto found = fileStatus.find(address);
    if (found == fileStatus.end())
        throw data::DataError("Missing property", address);
    return found->second;
}

void FileCachePopupFactory::SetStatus(const std::string &address, std::string_view status) {
    fileStatus.insert_or_assign(address, std::string(status));
}

bool FileCachePopupFactory::filesValid(const std::vector<std::string> &files) {
    return std::ranges::none_of(files, [this](const std::string &file) { return StatusOf(file) == Status::error; });
}

bool FileCachePopupFactory::filesLoaded(const std::vector<std::string> &files) {
    // Stricter than filesValid: a file that is only on the disk has the status "cached" and
    // doesn't count as loaded.
    return std::ranges::all_of(files, [this](const std::string &file) { return StatusOf(file) == Status::ok; });
}

bool FileCachePopupFactory::filesFetched(const std::vector<std::string> &files) const {
    return std::ranges::all_of(files, [this](const std::string &file) {
        // An unknown file makes the result false instead of throwing, as contains is asked first.
        // A failed file counts as fetched.
        return fileStatus.contains(file) && StatusOf(file) != Status::loading;
    });
}

Object *FileCachePopupFactory::LoadedFile(const std::string &address) {
    const auto found = fileCache.find(address);
    if (found == fileCache.end())
        throw data::DataError("Missing property", address);
    return found->second.get();
}

// --- Downloads ---

void FileCachePopupFactory::updateFileCache(const std::vector<std::string> &files) {
    for (const std::string &file : files) {
        // Files that are loading, cached or loaded are left alone, so repeated calls don't start a
        // second download. A failed file is tried again.
        if (!fileStatus.contains(file) || StatusOf(file) == Status::error)
            Fetch(file);
    }
}

void FileCachePopupFactory::Fetch(const std::string &address) {
    // A file on the disk is not read yet; LoadFile does that once a popup needs it.
    if (cache->HasAsset(CacheKeyOf(address)))
        return SetStatus(address, Status::cached);
    SetStatus(address, Status::loading);
    StartRoutine(Download(address));
}

// Takes the address by value, as the routine goes on after its caller has returned.
Routine FileCachePopupFactory::Download(std::string address) {
    const auto request = std::make_shared<WebRequest>("GET", address);
    request->Send();
    co_await request;
    if (request->IsConnectionError() || request->IsHttpError()) {
        SetStatus(address, Status::error);
        RaiseLoadFailed(address);
        logger.Info("Error while fetching {0} - {1}", address, request->Error());
        co_return;
    }
    try {
        fileCache[address] = Texture2D::Decode(request->Body(), address);
        // The status is set before the signal, so that a listener who asks filesLoaded already
        // gets the new state.
        SetStatus(address, Status::ok);
        RaiseLoaded(address);
        // The bytes are copied into shared memory because they must outlive the request until they
        // are written.
        StoreLater(address, std::make_shared<Bytes>(request->Body()));
    } catch (...) {
        SetStatus(address, Status::error);
        RaiseLoadFailed(address);
        logger.Info("Error while fetching {0}", address, std::current_exception());
    }
}

// Delays the writing, as it takes time that the game needs while it starts.
void FileCachePopupFactory::StoreLater(const std::string &address, const std::shared_ptr<const Bytes> &bytes) {
    const auto unloadUnlessUsed = [this, address] {
        // A popup may have started to use the file during the delay or the writing, so this is
        // checked only when the time comes.
        if (!fileInUse.contains(address))
            unloadFile(address);
    };
    const auto store = [this, address, bytes, unloadUnlessUsed] {
        // The connection exists only after Add has returned, but the handler needs it to remove
        // itself. Both therefore share it through a pointer that is filled in afterwards.
        const auto connection = std::make_shared<Connection>();
        const auto onStored = [this, address, connection, unloadUnlessUsed](const CacheEventArgs &args) {
            // The signal is raised for other files too, so the handler waits for its own key.
            if (args.Key != CacheKeyOf(address))
                return;
            system->DelayedExecution(0, {this, unloadUnlessUsed});
            cache->AssetCacheSuccess.Remove(*connection);
        };
        *connection = cache->AssetCacheSuccess.Add({this, onStored});
        cache->Cache(CacheKeyOf(address), bytes);
    };
    // Waits between one and four minutes. The random part spreads out the writing of files that
    // were downloaded together.
    system->DelayedExecution(system->RandomInt(60'000, 240'000), {this, store});
}

void FileCachePopupFactory::unloadFile(const std::string &address) {
    // A file that is not on the disk keeps its texture, as it could not be read back later.
    if (!cache || !cache->HasAsset(CacheKeyOf(address)))
        return;
    SetStatus(address, Status::cached);
    fileCache.erase(address);
    fileInUse.erase(address);
}

// --- The disk cache ---

void FileCachePopupFactory::LoadFile(const std::string &address) {
    if (StatusOf(address) == Status::cached)
        ReadFromCache(address);
    // Marks the file as used even if it is already loaded, which keeps the delayed unloading in
    // StoreLater from dropping it.
    fileInUse.insert(address);
}

void FileCachePopupFactory::ReadFromCache(const std::string &address) {
    // Exactly one of the two handlers should act, once. Whichever gets the file's key first
    // removes both, so each needs access to both connections.
    const auto found = std::make_shared<Connection>();
    const auto missing = std::make_shared<Connection>();
    const auto isOwn = [this, address, found, missing](const CacheEventArgs &args) {
        if (args.Key != CacheKeyOf(address))
            return false;
        cache->AssetFound.Remove(*found);
        cache->AssetMissing.Remove(*missing);
        return true;
    };
    *found = cache->AssetFound.Add({this, [this, address, isOwn](const CacheEventArgs &args) {
                                        if (isOwn(args))
                                            OnFound(address, args);
                                    }});
    *missing = cache->AssetMissing.Add({this, [this, address, isOwn](const CacheEventArgs &args) {
                                            // The file has gone from the disk since its status was
                                            // set, so it is downloaded again.
                                            if (isOwn(args))
                                                StartRoutine(Download(address));
                                        }});
    // Called after both handlers are in place, so an immediate answer is not missed.
    cache->GetAsset(CacheKeyOf(address));
}

void FileCachePopupFactory::OnFound(const std::string &address, const CacheEventArgs &args) {
    if (!args.Asset) {
        SetStatus(address, Status::error);
        return RaiseLoadFailed(address);
    }
    try {
        Decode(address, args.Asset->Data());
    } catch (...) {
        SetStatus(address, Status::error);
        logger.Info("Error while loading {0}", address, std::current_exception());
    }
}

void FileCachePopupFactory::Decode(const std::string &address, const Bytes &bytes) {
    try {
        fileCache[address] = Texture2D::Decode(bytes, address);
    } catch (const FormatError &) {
        SetStatus(address, Status::error);
        fileCache.erase(address);
        // Deletes the undecodable file from the disk. Otherwise Fetch would find it there, mark it
        // as cached, and the next read would fail in the same way.
        if (cache->HasAsset(CacheKeyOf(address)))
            cache->DeleteAsset(CacheKeyOf(address));
        RaiseLoadFailed(address);
        return logger.Info("Error while loading {0}", address);
    }
    SetStatus(address, Status::ok);
    RaiseLoaded(address);
}

void FileCachePopupFactory::Describe(TypeDescription<FileCachePopupFactory> type) { type.Base<Component>(); }
DESCRIBED_TYPE(FileCachePopupFactory, "gs.popup.FileCachePopupFactory")

}
