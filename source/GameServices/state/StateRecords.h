#pragma once

#include "GameServices/OptionalText.h"
#include "GameServices/persist/Persistence.h"

// What a state manager remembers. Each record is an entry of its own, so that a change writes no more than it must.

namespace gs::state {

// An id that remembers whether it was set again since it was last sent.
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
    // Must be called after changing a tree in place.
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

// The device's copy of the player's state.
class LocalState final : public StateRecord {
public:
    static constexpr std::string_view KEY = "gs.state.LocalState";
    // The key of the tree in the stored entry.
    static constexpr std::string_view TREE = "s";
    // The key whose value is true if this state wins over newer ones from the backend.
    static constexpr std::string_view CHOSEN = "chosen";

    // The tree that the game reads and writes; null until there is one.
    const Dictionary &State() const { return state; }
    void SetState(Dictionary value) { Write(state, std::move(value)); }
    // Missing until the backend has given the state a version.
    const OptionalText &StateVersion() const { return stateVersion; }
    void SetStateVersion(OptionalText value) { Write(stateVersion, std::move(value)); }
    // Whether this state wins over newer ones from the backend. False once the backend has it.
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

// The state that the backend has acknowledged.
class BaseState final : public StateRecord {
public:
    static constexpr std::string_view KEY = "gs.state.BaseState";

    const Dictionary &State() const { return state; }
    void SetState(Dictionary value) { Write(state, std::move(value)); }
    // Whether the tree has this version, or was stored without any. If the game ends between the writes of BaseState
    // and LocalState, their versions differ.
    bool IsTreeOf(const std::string &version) const { return state && stateVersion.value_or(version) == version; }
    void SetStateVersion(std::string value) { Write(stateVersion, OptionalText(std::move(value))); }
    // Keeps a copy of this tree. Must be called before another device's tree replaces it. If the game then ends before
    // LocalState is written, ReturnTo brings the copy back at the next start. Once the backend has the next update,
    // ForgetFormer drops the copy.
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
    // The version that the backend has given to this tree. Empty if it has given none; nullopt if the stored record has
    // no version.
    OptionalText stateVersion = "";
    // The tree and version that KeepFormer has kept, or null.
    Dictionary former = nullptr;
    bool serverIsSocialConnected = false;
};

// The update that waits for the backend's answer.
class ServerUpdateState final : public StateRecord {
public:
    static constexpr std::string_view KEY = "gs.state.ServerUpdateState";

    bool SendFullUpdate() const { return sendFullUpdate; }
    void SetSendFullUpdate(bool value) { Write(sendFullUpdate, value); }
    // Null, a delta or a whole tree. It is sent again as it is until the backend has acknowledged it.
    const Value &StateDataSending() const { return stateDataSending; }
    void SetStateDataSending(Value value) { Write(stateDataSending, std::move(value)); }
    // Whether the update has the tree that must win over the backend's (see StateManager::InsistOnTree). False for an
    // update from before that call.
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
