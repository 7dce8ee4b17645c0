/*
 * Serves reads from a map in memory and passes changes on to the disk, where a namespace is a
 * directory and a key is a file in it. Reads and changes go through Loaded(), which first fills
 * the map from the storage; changes then update the map before they call the storage methods.
 * PlaceOfName turns both kinds of names into paths, and loading decodes the file names back into
 * keys.
 */
#include "CommonSdk/Collections/StorageDictionary.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/ByteOrderMark.h"
#include "Foundation/Files.h"
#include "Foundation/Text.h"

namespace Kelvane::CommonSdk {

namespace fs = std::filesystem;

namespace {

Logger &StorageLog() { return LoggerManager::GetLogger("Kelvane.CommonSdk.Collections.FileSystemStorageDictionary"); }

template <typename F>
void LoggingDiskFailure(F work) {
    try {
        work();
    } catch (const std::exception &error) {
        StorageLog().Error(std::current_exception(), error.what());
    }
}

fs::path PlaceOfName(const fs::path &directory, const std::string &name) {
    // An empty name would stand for the directory itself, with the entries of all other names.
    if (name.empty())
        throw ArgumentError("An empty name has no place on the disk");
    return directory / FileSystemStorageDictionaryFactory::FileSafeToBase64(name);
}

std::string ReadStoredText(const fs::path &file) { return std::string(WithoutByteOrderMark(ReadFile(file))); }

}

const std::string &IStorageDictionary::operator[](std::string_view key) {
    const auto found = Entries().find(key);
    if (found == Entries().end())
        throw MissingKeyError("The key " + std::string(key) + " is not in the dictionary");
    return found->second;
}

std::optional<std::string> IStorageDictionary::TryGetValue(std::string_view key) {
    return ContainsKey(key) ? std::optional((*this)[key]) : std::nullopt;
}

void IStorageDictionary::Add(const std::string &key, const std::string &value) {
    if (ContainsKey(key))
        throw DuplicateKeyError("The key " + key + " is in the dictionary already");
    Set(key, value);
}

void IStorageDictionary::Clear() {
    // begin() is asked anew each time, since Remove drops the entry. The key is copied, as the
    // entry owns it.
    while (!Entries().empty())
        Remove(std::string(Entries().begin()->first));
}

IStorageDictionary::Map &AbstractStorageDictionary::Loaded() {
    // The flag is set before loading, so a load that fails isn't tried again, and the map keeps
    // what was read until then.
    if (!std::exchange(initialized, true))
        LoadFromStorage(impl);
    return impl;
}

void AbstractStorageDictionary::Set(const std::string &key, const std::optional<std::string> &value) {
    if (!value) {
        Remove(key);
        return;
    }
    // Loaded() reads the old files before the new value goes in. The other way round, loading
    // would put the old value back.
    Loaded().insert_or_assign(key, *value);
    SaveToStorage(key, *value);
}

bool AbstractStorageDictionary::Remove(const std::string &key) {
    // The extracted node still owns its key, which stays usable even if `key` refers to the
    // removed entry. The storage is touched only if the map had the key.
    const auto removed = Loaded().extract(key);
    if (removed)
        RemoveFromStorage(removed.key());
    return !removed.empty();
}

FileSystemStorageDictionary::FileSystemStorageDictionary(std::string nspace, fs::path directory)
    : AbstractStorageDictionary(std::move(nspace)), rootPath(std::move(directory)) {
    LoggingDiskFailure([&] { fs::create_directories(rootPath); });
}

void FileSystemStorageDictionary::LoadFromStorage(Map &me) {
    try {
        for (const fs::directory_entry &file : fs::directory_iterator(rootPath)) {
            const std::string name = file.path().filename().string();
            if (name == VersionFile || file.is_directory())
                continue;
            try {
                const Bytes key = FileSystemStorageDictionaryFactory::FileSafeFromBase64(name);
                me.insert_or_assign(std::string(ByteView(key).Text()), ReadStoredText(file.path()));
            } catch (const Error &) {
                StorageLog().Error("Bad key in filesystem: " + file.path().string());
                fs::remove(file.path());
            }
        }
    } catch (const fs::filesystem_error &) {
        StorageLog().Error("Unable to read directory " + rootPath.string());
    }
}

void FileSystemStorageDictionary::SaveToStorage(const std::string &key, const std::string &value) {
    LoggingDiskFailure([&] { WriteFile(PlaceOfName(rootPath, key), value); });
}

void FileSystemStorageDictionary::RemoveFromStorage(const std::string &key) {
    // Removing a file that doesn't exist is no error here, so a key whose writing failed can be
    // removed without a log entry.
    LoggingDiskFailure([&] { fs::remove(PlaceOfName(rootPath, key)); });
}

std::shared_ptr<IStorageDictionary> FileSystemStorageDictionaryFactory::Create(const std::string &nspace) {
    return std::make_shared<FileSystemStorageDictionary>(nspace, PlaceOfName(rootPath, nspace));
}

bool FileSystemStorageDictionaryFactory::Exists(const std::string &nspace) {
    std::error_code ignored;
    // The name is tested first because PlaceOfName throws for an empty one. With the error code, a
    // check that fails counts as false.
    return !nspace.empty() && fs::is_directory(PlaceOfName(rootPath, nspace), ignored);
}

void FileSystemStorageDictionaryFactory::Delete(const std::string &nspace) {
    try {
        // remove_all counts the directory too, so 0 means that there was none. The throw takes
        // this case to the logging below.
        if (fs::remove_all(PlaceOfName(rootPath, nspace)) == 0)
            throw FileError("There is no such directory");
    } catch (const std::exception &error) {
        LoggerManager::GetLogger("Kelvane.CommonSdk.Collections.FileSystemStorageDictionaryFactory")
            .Error("Could not delete FileStorageDictionary " + nspace + ": " + error.what());
    }
}

std::string FileSystemStorageDictionaryFactory::FileSafeToBase64(ByteView bytes) {
    return Replace(ToBase64(bytes), "/", "_");
}

Bytes FileSystemStorageDictionaryFactory::FileSafeFromBase64(std::string_view text) {
    return FromBase64(Replace(text, "_", "/"));
}

}
