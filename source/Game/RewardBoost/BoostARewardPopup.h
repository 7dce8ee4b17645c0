#pragma once

#include "Engine/UI/Tutorials/TutorialPopup.h"

namespace Tarrowby {

class UnlimitedBoosterTextUpdater;

// The bubble before a level that tells what the player gets for using boosters at the moment, and for how long.
class BoostARewardPopup final : public Norvex::TutorialPopup {
public:
    void Setup() override;
    void OnNextButton() override;

    static void Describe(TypeDescription<BoostARewardPopup> type);

private:
    void ShowEvent(const std::string &id);

    Ref<Label> title;
    Ref<Label> description;
    Ref<UnlimitedBoosterTextUpdater> timerUpdater;
    // Blocks taps on what lies behind the popup.
    Ref<SceneObject> raycaster;
    Ref<Image> mainImage;
    Ref<Sprite> coinSprite;
    Ref<Sprite> ticketSprite;
    Ref<Sprite> moveSprite;
    // The first of these timeboxes that runs is shown.
    std::vector<std::string> timeboxEventIDs;
};

}
