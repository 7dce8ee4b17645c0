#pragma once

#include "GameServices/OptionalText.h"
#include "GameServices/persist/Persistence.h"

// What a state manager remembers. Each record is an entry of its own, so that a change writes no more than it must.

namespace gs::state {

// An id that knows whether it has been written since it was last sent.
class IdType {
public:
    const OptionalText &Id() const { return id; }
    void SetId(OptionalText value) {
        id = std::move(value);
        dirty = true;
    }
    bool IsDirty() const { return dirty; }
    void Clean() { dirty = false; }

private:
    OptionalText id;
    bool dirty = false;
};

class StateRecord : public persist::Persistable {
public:
    void Register(persist::Persistence &persistence, std::string_view key);

    bool IsDirty() const { return isDirty; }
    // For who has changed a tree in place.
    void MarkDirty() { isDirty = true; }
    void FlushIfDirty();

    uint32_t PersistableVersion() const override { return 0; }
    Dictionary Persist(const std::string &key) final;

protected:
    virtual Dictionary ToObject() const = 0;

    template <typename T>
    void Write(T &field, T value) {
        field = std::move(value);
        isDirty = true;
    }

private:
    std::shared_ptr<persist::PersistenceHandle> handle;
    bool isDirty = false;
};

// The device's copy.
class LocalState final : public StateRecord {
public:
    static constexpr std::string_view KEY = "gs.state.LocalState";
    // Where the entry has the tree.
    static constexpr std::string_view TREE = "s";
    // Where it is true if the player has gone back to that tree.
    static constexpr std::string_view CHOSEN = "chosen";

    // The tree that the game reads and writes; none until there is one.
    const Dictionary &State() const { return state; }
    void SetState(Dictionary value) { Write(state, std::move(value)); }
    // None until the backend has given one.
    const OptionalText &StateVersion() const { return stateVersion; }
    void SetStateVersion(OptionalText value) { Write(stateVersion, std::move(value)); }
    // See StateManager::InsistOnTree.
    bool IsChosen() const { return isChosen; }
    void SetChosen(bool value);
    const IdType &Sid() const { return sid; }
    void SetSocialId(OptionalText value);
    void CleanSocialId() { sid.Clean(); }

    bool IsSound(const Dictionary &data) const override;
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;

private:
    Dictionary ToObject() const override;

    IdType sid;
    Dictionary state = nullptr;
    OptionalText stateVersion;
    bool isChosen = false;
};

// What the backend has acknowledged.
class BaseState final : public StateRecord {
public:
    static constexpr std::string_view KEY = "gs.state.BaseState";

    const Dictionary &State() const { return state; }
    void SetState(Dictionary value) { Write(state, std::move(value)); }
    // The records are written one by one, so this one says which version it belongs to.
    bool IsTreeOf(const std::string &version) const { return state && stateVersion.value_or(version) == version; }
    void SetStateVersion(std::string value) { Write(stateVersion, OptionalText(std::move(value))); }
    // Before another device's tree takes its place, and until that has been sent on: the game may end when only this
    // record has been written.
    void KeepFormer();
    void ForgetFormer();
    void ReturnTo(const std::string &version);
    bool ServerIsSocialConnected() const { return serverIsSocialConnected; }
    void SetServerIsSocialConnected(bool value);

    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;

private:
    static constexpr std::string_view TREE = "bs", VERSION = "sv", FORMER = "former";

    Dictionary ToObject() const override;

    Dictionary state = nullptr;
    // Empty before the first one; none for an entry that does not tell.
    OptionalText stateVersion = "";
    // With these two.
    Dictionary former = nullptr;
    bool serverIsSocialConnected = false;
};

// The update that is under way.
class ServerUpdateState final : public StateRecord {
public:
    static constexpr std::string_view KEY = "gs.state.ServerUpdateState";

    bool SendFullUpdate() const { return sendFullUpdate; }
    void SetSendFullUpdate(bool value) { Write(sendFullUpdate, value); }
    // Null, a delta or a whole tree. It is sent again as it is until the backend has acknowledged it.
    const Value &StateDataSending() const { return stateDataSending; }
    void SetStateDataSending(Value value) { Write(stateDataSending, std::move(value)); }
    // Whether it has the tree on which the player insists. An earlier one may still be under way.
    bool IsChosen() const { return isChosen; }
    void SetChosen(bool value);
    // Drops what is pending: the next update is the whole tree.
    void BeginAnew();
    int32_t RequestCounter() const { return requestCounter; }
    void SetRequestCounter(int32_t value) { Write(requestCounter, value); }

    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;

private:
    Dictionary ToObject() const override;

    bool sendFullUpdate = false;
    Value stateDataSending;
    int32_t requestCounter = 0;
    bool isChosen = false;
};

}
