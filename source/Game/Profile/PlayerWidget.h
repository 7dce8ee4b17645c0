#pragma once

#include "Game/Profile/IPlayerWidgets.h"
#include "Game/Profile/WendalPlayerProfileWrapper.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Hostside/Scene/Component.h"

#include <optional>

namespace Tarrowby {

// The base of the widgets that draw one thing of a player. They are used again and again in long lists: each setup
// drops what the one before still waits for.
class PlayerWidget : public Component, public IPlayerWidget {
public:
    // The player's own art or name is shown, not just what holds its place.
    bool SetupComplete() const { return isSetupComplete; }
    // Called once, at the next completion.
    std::vector<Action> OnSetupComplete;

    void SetupWithPlayer(const PlayerPtr &player);
    void SetupWithLocalPlayer() override;
    // A profile that is not known yet is shown when it comes.
    void SetupWithPlayerId(const std::string &playerId) override;
    void SetupWithEmptyPlayer() override;
    void CleanupListeners() override;

    static void Describe(TypeDescription<PlayerWidget> type);

protected:
    // To the look of nobody, and not complete.
    virtual void Reset() = 0;
    virtual void Show(const PlayerPtr &player) = 0;
    void OnDestroyed() override { CleanupListeners(); }

    void CompleteSetup();
    void BeginSetup();
    void Follow(const std::string &playerId);
    // What callbacks are bound to that only the current setup may receive.
    const Target *CurrentSetup() const { return &*currentSetup; }
    virtual void DropPending() { currentSetup.emplace(); }

private:
    bool isSetupComplete = false;
    std::optional<Target> currentSetup{std::in_place};
    WendalPlayerProfileWrapper::ProfileFuture playerFuture;
    std::optional<Target> subscription;
};

// Those with pictures, which are loaded: until the player's own is there, a fallback holds its place.
class PlayerPictureWidget : public PlayerWidget {
public:
    static void Describe(TypeDescription<PlayerPictureWidget> type);

protected:
    using Draw = Delegate<void(Sprite *)>;

    // Draws it and shows the widget. False where there is nothing to draw, or nothing to draw it on.
    virtual bool SetSprite(Sprite *sprite) = 0;
    virtual void LoadPlaceholder() = 0;
    void Reset() override;

    // Sprites stay in the cache, as many widgets show the same.
    void Load(const WeakReference &reference, const Draw &draw) const;
    // The result of the setup: no placeholder may come after it.
    void ShowResult(Sprite *sprite);
    void ShowResultOrPlaceholder(Sprite *sprite);
    Draw ForResult() {
        return {CurrentSetup(), [this](Sprite *sprite) { ShowResult(sprite); }};
    }
    template <typename Drawing>
    Draw ForPlaceholder(Drawing draw) {
        return {&*placeholder, draw};
    }
    Draw ForPlaceholder() {
        return ForPlaceholder([this](Sprite *sprite) { SetSprite(sprite); });
    }
    void DropPlaceholder() { placeholder.emplace(); }

private:
    std::optional<Target> placeholder{std::in_place};
};

}
