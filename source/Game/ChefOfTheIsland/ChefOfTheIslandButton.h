#pragma once

#include "Game/ChefOfTheIsland/ChefOfTheIslandPlayers.h"
#include "Game/UI/PopupConfigs.h"

#include "Hostside/Canvas/PointerEvent.h"

namespace Tarrowby {

// The button on the map with the picture of the island's best player. It opens the scores.
class ChefOfTheIslandButton final : public Norvex::AbstractBindableComponent, public IPointerClickHandler {
public:
    void Bind() override;
    void Unbind() override;
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<ChefOfTheIslandButton> type);

protected:
    void OnCreated() override;

private:
    void RefreshButton();

    Ref<Image> mugshot;
    OwnProfile ownProfile;
    // The popups for the island that the player is on, for earlier ones, and for a player who has logged out.
    Ref<ScriptablePopupConfig<>> topScorePopupConfig;
    Ref<ScriptablePopupConfig<>> scoresPopupConfig;
    Ref<ScriptablePopupConfig<>> connectPopupConfig;

    Ref<Sprite> defaultMugSprite;
};

}
