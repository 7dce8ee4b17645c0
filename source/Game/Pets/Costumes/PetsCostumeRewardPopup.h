#pragma once

#include "Game/Pets/PetPopupConfigs.h"
#include "Game/UI/AutoRotatingPopup.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/UI/Text/TextKey.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows rewards one after the other: clothes, and what came in place of clothes that the player has already. The popup
// has one card for portrait and one for landscape.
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
    // Never played, because the card disappears with its popup.
    Ref<AnimationClip> m_CardMoveOutClip;
    Ref<AnimationClip> m_CardLevelClip;
    Ref<Image> m_CostumeImage;
    Ref<Norvex::TextKey> title;
    // Shown for rewards that aren't clothes.
    Ref<Label> amount;
    // The pause after each reward, in seconds.
    float delayBetweenAnims = 0.5f;

    std::vector<std::shared_ptr<Norvex::RewardModel>> rewards;
    // The reward that is shown; rewards.size() after the last one.
    size_t rewardIndex = 0;
    LatestSprite costumeSprite;
};

// Shows new clothes for the pets. Closes by itself, or when the screen is turned.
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
