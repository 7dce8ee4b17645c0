#pragma once

#include "Game/Profile/IPlayerWidgets.h"
#include "Game/Profile/WendalPlayerProfileWrapper.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Hostside/Scene/Component.h"

#include <optional>

namespace Tarrowby {

// The base of the widgets that show one thing about a player, such as his picture. They are reused in long lists, so
// each setup cancels what an earlier one still waits for.
class PlayerWidget : public Component, public IPlayerWidget {
public:
    // Whether the player's own art or name is shown, not just a placeholder.
    bool SetupComplete() const { return isSetupComplete; }
    // Called once, at the next completion.
    std::vector<Action> OnSetupComplete;

    void SetupWithPlayer(const PlayerPtr &player);
    void SetupWithLocalPlayer() override;
    // Shows the player with this id, at once or when his profile has come.
    void SetupWithPlayerId(const std::string &playerId) override;
    void SetupWithEmptyPlayer() override;
    void CleanupListeners() override;

    static void Describe(TypeDescription<PlayerWidget> type);

protected:
    // Shows the look for an unknown player. SetupComplete then returns false.
    virtual void Reset() = 0;
    virtual void Show(const PlayerPtr &player) = 0;
    void OnDestroyed() override { CleanupListeners(); }

    void CompleteSetup();
    void BeginSetup();
    void Follow(const std::string &playerId);
    // The target for callbacks that the next setup cancels.
    const Target *CurrentSetup() const { return &*currentSetup; }
    virtual void DropPending() { currentSetup.emplace(); }

private:
    bool isSetupComplete = false;
    std::optional<Target> currentSetup{std::in_place};
    WendalPlayerProfileWrapper::ProfileFuture playerFuture;
    std::optional<Target> subscription;
};

// The base of widgets with pictures. Until the player's own picture has been loaded, a fallback is shown.
class PlayerPictureWidget : public PlayerWidget {
public:
    static void Describe(TypeDescription<PlayerPictureWidget> type);

protected:
    using Draw = Delegate<void(Sprite *)>;

    // Draws the sprite and shows the widget. False if there is no sprite, or nothing to draw it on.
    virtual bool SetSprite(Sprite *sprite) = 0;
    virtual void LoadPlaceholder() = 0;
    void Reset() override;

    // Loads a sprite and has it drawn. Sprites stay in the cache, because many widgets show the same ones.
    void Load(const WeakReference &reference, const Draw &draw) const;
    // Draws the sprite that the setup was waiting for, and cancels a placeholder that is still being loaded.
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
