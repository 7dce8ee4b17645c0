#pragma once

#include "Game/Pets/PetPopupConfigs.h"
#include "Game/UI/AutoRotatingPopup.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/UI/Text/TextKey.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows some rewards, one after the other: clothes, and what came in place of clothes that the player has already. It
// is for one layout of the popup.
class PetsCostumeCard final : public Norvex::CanvasView {
public:
    using RewardList = Norvex::UnifiedRewardPopupConfig::RewardList;

    void Init(const RewardList &rewards);
    Routine AwardCostumesRoutine();

    static void Describe(TypeDescription<PetsCostumeCard> type);

private:
    void ShowReward();

    Ref<ClipPlayer> m_CardAnimation;
    Ref<AnimationClip> m_CardMoveInClip;
    // For designers: the card goes with its popup.
    Ref<AnimationClip> m_CardMoveOutClip;
    Ref<AnimationClip> m_CardLevelClip;
    Ref<Image> m_CostumeImage;
    Ref<Norvex::TextKey> title;
    // Of what isn't clothes.
    Ref<Label> amount;
    // In seconds, after each.
    float delayBetweenAnims = 0.5f;

    std::vector<std::shared_ptr<Norvex::RewardModel>> rewards;
    // The one that is shown; as many as there are when all have been.
    size_t rewardIndex = 0;
    LatestSprite costumeSprite;
};

// The player has got new clothes for the pets. It closes by itself, or when the screen is turned.
class PetsCostumeRewardPopup final : public AutoRotatingPopup<PetsCostumeRewardPopupConfig, PetsCostumeCard> {
public:
    void Display() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<PetsCostumeRewardPopup> type);

protected:
    bool Setup() override;
    void OnScreenOrientationChange(Norvex::ScreenOrientationChangeEvent &event) override;
    void OnAndroidBackButton() override {}

private:
    bool HasRewards() const;
    Routine PlayCard();

    Routine RoutineInstance;
};

}
