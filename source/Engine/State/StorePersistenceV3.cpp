/*
 * Connects persistable objects with entries of the file store. Register notes the key under the
 * object's address and hands stored data back to the object; Flush later uses that address to find
 * the key and puts the object's current data into the store. Flushing doesn't commit, so Commit or
 * CommitAsync has to follow. The handles only forward to the persistence that made them.
 */
#include "Engine/State/StorePersistenceV3.h"

#include "CommonSdk/Utils/APIError.h"
#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Describe.h"

namespace Norvex {

using Kelvane::CommonSdk::APIError;

// Holds a plain pointer to the persistable, which must therefore live as long as the handle is
// used. Persist must not follow Unregister, which clears the reference that Persist needs.
class StorePersistenceV3::HandleV3 : public PersistenceHandle {
public:
    HandleV3(StorePersistenceV3 &persistence, Persistable &persistable, std::string key)
        : persistence(&persistence), persistable(&persistable), key(std::move(key)) {}

    bool Ok() const override { return true; }
    const std::string &Key() const override { return key; }
    // Passes the data to the store without a commit. The callback is not called.
    void Persist(const Callback &) override { persistence->Flush(*persistable); }
    // Forgets only the registration; the stored entry stays. A second call does nothing.
    void Unregister() override {
        if (persistence)
            persistence->persistableToKey.erase(persistable);
        persistence = nullptr;
    }

private:
    Ref<StorePersistenceV3> persistence;
    Persistable *persistable;
    const std::string key;
};

std::shared_ptr<gs::persist::PersistenceHandle> StorePersistenceV3::Register(Persistable &source,
                                                                             const std::optional<std::string> &key) {
    // Without a key, the type's full name is used, so two objects of one type need keys of their
    // own.
    const std::string name = key ? *key : Type::OfObject(source).FullName();
    // Done before the data is read, so that the source can already be flushed from within its
    // Recover. Registering the same object again replaces its key.
    persistableToKey[&source] = name;
    const auto isSound = [&source](const Dictionary &data) { return source.IsSound(data); };
    // Recover is not called if there is no stored dictionary. Data without a version counts as
    // version 0.
    if (const Dictionary stored = Require(store, "file store").GetValue(name, isSound).AsDictionary())
        source.Recover(name, UntypedDictionaryHelper::Get<uint32_t>(stored, VERSION_KEY, 0), stored);
    return std::make_shared<HandleV3>(*this, source, name);
}

void StorePersistenceV3::Flush(const std::string &) {
    throw APIError("Flushing via key is not supported. Call flush(Persistable) or PersistenceHandle.Persist()");
}

void StorePersistenceV3::Flush(Persistable &source) {
    const auto registered = persistableToKey.find(&source);
    if (registered == persistableToKey.end())
        throw MissingKeyError("Not registered: " + Type::OfObject(source).FullName());
    const Dictionary data = source.Persist(registered->second);
    // Written into the dictionary that Persist returned, so the persistable must not use this key
    // for data of its own.
    if (data)
        data.Set(VERSION_KEY, source.PersistableVersion());
    // If Persist returned null, a null value takes the place of the earlier data.
    Require(store, "file store").SetValue(registered->second, data ? Value(data) : Value());
}

void StorePersistenceV3::TakeOver(std::string_view key, const Delegate<void(const Dictionary &entry)> &takeOver) {
    FileStoreV3 &files = Require(store, "file store");
    if (!files.HasValue(key))
        return;
    // An entry that holds null skips the callback, but is still deleted below.
    if (const Dictionary entry = files.GetValue(key).AsDictionary())
        takeOver(entry);
    // If writing fails, the old entry stays and a later call passes the same data again, so the
    // callback must be able to run twice.
    if (files.WriteStoreToDocuments())
        files.DelValueAndBackup(key);
}

void StorePersistenceV3::Unregister(gs::persist::Handle &) { throw NotImplementedError("Unregister"); }

void StorePersistenceV3::Store(gs::persist::Handle &, const Dictionary &, const PersistenceHandle::Callback &) {
    throw NotImplementedError("Store");
}

void StorePersistenceV3::Describe(TypeDescription<StorePersistenceV3> type) {
    type.Interface<gs::persist::InternalPersistence>().Constructor<gs::store::Store &>();
}
DESCRIBED_TYPE(StorePersistenceV3, "Norvex.State.StorePersistenceV3")

void PersistenceExt::CommitAsync(gs::persist::Persistence &persistence) {
    if (const auto own = dynamic_cast<StorePersistenceV3 *>(&persistence))
        own->CommitAsync();
    else
        persistence.Commit();
}

// Accepts a null pointer, too, since dynamic_cast turns it into null.
void PersistenceExt::Clear(gs::persist::Persistence *persistence) {
    if (const auto own = dynamic_cast<StorePersistenceV3 *>(persistence))
        own->Clear();
}

}
