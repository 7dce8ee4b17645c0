#pragma once

#include "Game/Profile/IPlayerIconServices.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include <optional>

// The avatars and frames that exist, which of them the player owns, and the one of each that he shows.
namespace Tarrowby {

class DefinitionOverrideConfig;

struct PlayerAvatarDefinition {
    std::string Id;
    bool Enabled = true;
    bool UnlockedByDefault = false;
    WeakReference SpriteReference;

    static void Describe(TypeDescription<PlayerAvatarDefinition> type);
};

struct PlayerFrameDefinition : PlayerAvatarDefinition {
    WeakReference NameBackingSpriteReference;

    static void Describe(TypeDescription<PlayerFrameDefinition> type);
};

struct PlayerAvatarConfig {
    std::vector<PlayerAvatarDefinition> definitions;
    WeakReference fallbackSprite;

    static void Describe(TypeDescription<PlayerAvatarConfig> type);
};

struct PlayerFrameConfig {
    std::vector<PlayerFrameDefinition> definitions;
    WeakReference fallbackSprite;
    WeakReference fallbackNameBackingSprite;

    static void Describe(TypeDescription<PlayerFrameConfig> type);
};

// The common part of PlayerAvatarService and PlayerFrameService. Replaces a player's missing or invalid choice by a
// default, which depends on his id and so is the same on each of his devices.
template <typename Definition>
class PlayerIconCatalogue : public Target {
public:
    // Called once the app is initialised. Until then there are no definitions.
    virtual void OnAppInitialized();
    // Reads the definitions again, with the changes of the live configuration.
    void Initialize();

    bool IsMissingAsset(const WeakReference &reference) const;

protected:
    explicit PlayerIconCatalogue(const std::vector<Definition> &designed) : designed(designed) {}
    void AwaitApp();

    // In the designers' order.
    const std::vector<Definition> &Definitions() const { return definitions; }
    const Definition *Find(std::string_view id) const;
    std::vector<std::string> GetValidSelections(bool defaultsOnly) const;
    // Whether the player can choose this id: it is valid and he owns it, or it is empty.
    bool IsValidSelection(std::string_view id) const;
    bool IsValid(const Definition *definition) const;
    // Empty if there is no default.
    std::string GetDefaultIdByIndex(int32_t index) const;
    std::string GetRandomDefaultId() const;
    bool Unlock(const std::string &id);
    void Select(const std::string &id);
    // Returns the fallback if the id is unknown or its picture is missing.
    WeakReference PictureOr(const WeakReference Definition::*picture, std::string_view id,
                            const WeakReference &fallback) const;
    bool TryAssignDefault();

    virtual const DefinitionOverrideConfig &Overrides() const = 0;
    virtual std::string Selected() const = 0;
    virtual void SetSelected(const std::string &id) = 0;
    virtual Dictionary Purchased() const = 0;
    virtual bool HasPictures(const Definition &definition) const;
    virtual bool NeedsNoDefault() const { return false; }

private:
    void InitFromConfig();
    void ApplyConfigOverrides();
    bool IsOwned(const Definition &definition) const;
    void AssignAfterLogin();
    void OnPlayerChanging() { isChangingPlayer = true; }
    void OnPlayerChanged();

    const std::vector<Definition> designed;
    // Copies of `designed`, changed by the configuration's overrides. They are made anew each time, so that a withdrawn
    // override leaves no change behind.
    std::vector<Definition> definitions;
    // While this is true, the account is the new player's already, but the state is still the old player's.
    bool isChangingPlayer = false;
};

class PlayerAvatarService final : public PlayerIconCatalogue<PlayerAvatarDefinition>, public IPlayerAvatarService {
public:
    explicit PlayerAvatarService(const PlayerAvatarConfig &config);

    void OnAppInitialized() override;

    const std::vector<PlayerAvatarDefinition> &AvatarDefinitions() const { return Definitions(); }
    // In the designers' order: the free avatars, and unless defaultsOnly is true, the others that the player owns.
    std::vector<std::string> GetValidAvatarSelections(bool defaultsOnly) const {
        return GetValidSelections(defaultsOnly);
    }
    // Whether there is such an avatar, even if the player doesn't own it.
    bool IsValidAvatar(std::string_view id) const { return IsValid(Find(id)); }
    bool IsValidAvatarSelection(std::string_view id) const { return IsValidSelection(id); }
    std::string GetDefaultAvatarIdByIndex(int32_t index) const { return GetDefaultIdByIndex(index); }
    std::string GetRandomDefaultAvatarId() const { return GetRandomDefaultId(); }

    bool UnlockAvatar(const std::string &id) override { return Unlock(id); }
    // Makes this the player's avatar. An empty id shows the picture of the social network instead. An invalid choice is
    // ignored.
    void SelectAvatar(const std::string &id) { Select(id); }

    WeakReference GetSpriteReference(std::string_view id, bool allowFallback) const override;
    // Loads the avatar's picture. The future never completes if there is none.
    ISpriteService::SpriteLoad GetAvatarSprite(std::string_view id, bool allowFallback, bool cacheAsset) const;

    static void Describe(TypeDescription<PlayerAvatarService> type);

private:
    const DefinitionOverrideConfig &Overrides() const override;
    std::string Selected() const override;
    void SetSelected(const std::string &id) override;
    Dictionary Purchased() const override;
    // True if the social network's picture is shown.
    bool NeedsNoDefault() const override;

    void OnAuthUnlinkResult() { RepairAndRedraw(); }
    void OnComplianceStateChanged() { RepairAndRedraw(); }
    void RepairAndRedraw();

    const WeakReference fallbackSprite;
};

class PlayerFrameService final : public PlayerIconCatalogue<PlayerFrameDefinition>, public IPlayerFrameService {
public:
    explicit PlayerFrameService(const PlayerFrameConfig &config);

    const std::vector<PlayerFrameDefinition> &FrameDefinitions() const { return Definitions(); }
    std::vector<std::string> GetValidFrameSelections(bool defaultsOnly) const {
        return GetValidSelections(defaultsOnly);
    }
    bool IsValidFrameSelection(std::string_view id) const { return IsValidSelection(id); }
    std::string GetDefaultFrameIdByIndex(int32_t index) const { return GetDefaultIdByIndex(index); }
    std::string GetRandomDefaultFrameId() const { return GetRandomDefaultId(); }

    bool UnlockFrame(const std::string &id) override { return Unlock(id); }
    void SelectFrame(const std::string &id) { Select(id); }

    WeakReference GetSpriteReference(std::string_view id, bool allowFallback) const override;
    WeakReference GetNameBackingSpriteReference(std::string_view id, bool allowFallback) const;

    static void Describe(TypeDescription<PlayerFrameService> type);

private:
    const DefinitionOverrideConfig &Overrides() const override;
    std::string Selected() const override;
    void SetSelected(const std::string &id) override;
    Dictionary Purchased() const override;
    bool HasPictures(const PlayerFrameDefinition &definition) const override;

    const WeakReference fallbackSprite;
    const WeakReference fallbackNameBackingSprite;
};

}
