#pragma once

#include "CommonSdk/Collections/CopyItems.h"
#include "Foundation/Bytes.h"

#include <filesystem>
#include <map>
#include <ranges>

namespace Kelvane::CommonSdk {

// A few texts by key that outlive the process. All are read at the first use, and each change is written at once. If
// writing fails, this is logged, and only memory has the change. Each dictionary belongs to one thread.
class IStorageDictionary {
public:
    using Map = std::map<std::string, std::string, std::less<>>;

    virtual ~IStorageDictionary() = default;

    virtual const Map &Entries() = 0;
    // nullopt removes the key.
    virtual void Set(const std::string &key, const std::optional<std::string> &value) = 0;
    // Returns whether the key was there.
    virtual bool Remove(const std::string &key) = 0;

    // Throws a MissingKeyError if the key is missing.
    const std::string &operator[](std::string_view key);
    std::optional<std::string> TryGetValue(std::string_view key);
    bool ContainsKey(std::string_view key) { return Entries().contains(key); }
    bool Contains(std::string_view key, std::string_view value) { return TryGetValue(key) == value; }
    size_t Count() { return Entries().size(); }
    auto Keys() { return std::views::keys(Entries()); }
    auto Values() { return std::views::values(Entries()); }
    void CopyTo(std::span<std::pair<std::string, std::string>> array, size_t index) {
        CopyItems(Entries(), Count(), array, index);
    }
    static constexpr bool IsReadOnly() { return false; }

    // Throws a DuplicateKeyError if there is such a key already.
    void Add(const std::string &key, const std::string &value);
    // Removes the key only if it has this value.
    bool Remove(const std::string &key, std::string_view value) { return Contains(key, value) && Remove(key); }
    void Clear();
};

class IStorageDictionaryFactory {
public:
    virtual ~IStorageDictionaryFactory() = default;

    // Returns a new object at every call. It doesn't show what is changed through other objects of the same namespace.
    virtual std::shared_ptr<IStorageDictionary> Create(const std::string &nspace) = 0;
    virtual bool Exists(const std::string &nspace) = 0;
    virtual void Delete(const std::string &nspace) = 0;
};

// Keeps a copy of the texts in memory; subclasses store them.
class AbstractStorageDictionary : public IStorageDictionary {
public:
    const std::string &Nspace() const { return nspace; }

    const Map &Entries() override { return Loaded(); }
    void Set(const std::string &key, const std::optional<std::string> &value) override;
    using IStorageDictionary::Remove;
    bool Remove(const std::string &key) override;

protected:
    explicit AbstractStorageDictionary(std::string nspace) : nspace(std::move(nspace)) {}

private:
    virtual void LoadFromStorage(Map &me) = 0;
    virtual void SaveToStorage(const std::string &key, const std::string &value) = 0;
    virtual void RemoveFromStorage(const std::string &key) = 0;

    Map &Loaded();

    const std::string nspace;
    Map impl;
    bool initialized = false;
};

// Stores the texts in a directory with a file for each key.
class FileSystemStorageDictionary : public AbstractStorageDictionary {
public:
    // Older versions have left this file in the directory; it is no key.
    static constexpr std::string_view VersionFile = ".b64url";

    FileSystemStorageDictionary(std::string nspace, std::filesystem::path rootPath);

private:
    void LoadFromStorage(Map &me) override;
    void SaveToStorage(const std::string &key, const std::string &value) override;
    void RemoveFromStorage(const std::string &key) override;

    const std::filesystem::path rootPath;
};

class FileSystemStorageDictionaryFactory : public IStorageDictionaryFactory {
public:
    explicit FileSystemStorageDictionaryFactory(std::filesystem::path rootPath) : rootPath(std::move(rootPath)) {}

    // Throws an ArgumentError for an empty namespace.
    std::shared_ptr<IStorageDictionary> Create(const std::string &nspace) override;
    bool Exists(const std::string &nspace) override;
    void Delete(const std::string &nspace) override;

    // These convert the names of namespaces and keys to file names and back: Base64 with "_" in place of "/".
    static std::string FileSafeToBase64(ByteView bytes);
    static Bytes FileSafeFromBase64(std::string_view text);

private:
    const std::filesystem::path rootPath;
};

}
