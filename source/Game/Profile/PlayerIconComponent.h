#pragma once

#include "Game/Profile/PlayerFrameComponent.h"
#include "Game/Profile/PlayerImageComponent.h"
#include "Game/Profile/PlayerNameComponent.h"

namespace Tarrowby {

// A player's picture with its frame and his name. Any of them may be missing.
class PlayerIconComponent final : public Component, public IPlayerWidget {
public:
    void SetupWithPlayer(const PlayerPtr &player);
    void SetupWithLocalPlayer() override;
    void SetupWithPlayerId(const std::string &playerId) override;
    // Shows one of the bots that come with the game.
    void SetupWithBotProfileId(int32_t botProfileId);
    // Shows a simulated rival.
    void SetupWithBotProfile(const std::shared_ptr<IBotProfile> &botProfile);
    void SetupWithEmptyPlayer() override;
    void SetVisible(bool isVisible) override;
    void CleanupListeners() override;

    bool SetupComplete() const;
    // The callback is called once: at once if all parts are complete, otherwise when the last part is.
    void AddSetupCompleteListener(const Action &callback);

    PlayerImageComponent *ImagePart() const { return image.Get(); }
    PlayerFrameComponent *FramePart() const { return frame.Get(); }
    PlayerNameComponent *NamePart() const { return name.Get(); }

    static void Describe(TypeDescription<PlayerIconComponent> type);

private:
    void OnDestroyed() override { CleanupListeners(); }

    // The parts that exist and are shown.
    std::vector<PlayerWidget *> Parts() const;
    void TryNotifySetupCompleteListeners();

    Ref<PlayerImageComponent> image;
    Ref<PlayerFrameComponent> frame;
    Ref<PlayerNameComponent> name;
    bool showName = false;

    std::vector<Action> onIconSetupComplete;
};

}
