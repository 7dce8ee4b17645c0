#pragma once

#include "SocialFrameSdk/RecordFile.h"
#include "WendalPlayerProfileSdk/Player.h"

namespace Kelvane::WendalPlayerProfileSdk {

// The local copy of the own profile, and whether it has a change that the service has not confirmed.
class IPlayerProfilePersister {
public:
    virtual ~IPlayerProfilePersister() = default;

    virtual void Save(PlayerPtr player) = 0;
    virtual PlayerPtr Load() = 0;
    // Deletes the local copy of the profile. IsDirty keeps its value.
    virtual void Clear() = 0;

    virtual void SetDirty() = 0;
    virtual void ClearDirty() = 0;
    virtual bool IsDirty() const = 0;
};

// Stores the profile in a folder's file "playerprofile". IsDirty is kept as an empty file "dirty" beside it.
class PlayerProfilePersister final : public IPlayerProfilePersister {
public:
    explicit PlayerProfilePersister(const std::filesystem::path &storagePath);

    void Save(PlayerPtr player) override { playerProfileFile.Save(std::move(player)); }
    PlayerPtr Load() override { return playerProfileFile.Load(); }
    void Clear() override { playerProfileFile.Clear(); }

    void SetDirty() override;
    void ClearDirty() override;
    bool IsDirty() const override { return isDirty; }

private:
    CommonSdk::Logger &log;
    SocialFrameSdk::RecordFile<Player> playerProfileFile;
    const std::filesystem::path dirtyFile;
    bool isDirty = false;
};

class NullPlayerProfilePersister final : public IPlayerProfilePersister {
public:
    void Save(PlayerPtr) override {}
    PlayerPtr Load() override { return std::make_shared<const Player>(); }
    void Clear() override {}

    void SetDirty() override {}
    void ClearDirty() override {}
    bool IsDirty() const override { return false; }
};

}
