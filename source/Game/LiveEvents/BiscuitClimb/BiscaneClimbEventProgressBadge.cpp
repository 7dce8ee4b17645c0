/*
 * Fills the climb's progress badge from the current tier's model. Refresh finds the tier, hides
 * the images and requests the picture, then sets the text and the parts that differ between the
 * tiers and the champions' climb. The pictures may arrive later through callbacks, and these read
 * isChamp, so Refresh has to set it before it loads. The CanShow checks look up the tier anew from
 * the model they are given and don't depend on Refresh.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbTierParts.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/IThemeService.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// Shows the current tier, and how far the player has climbed in it. Levels of side worlds don't count.
class BiscaneClimbEventProgressBadge final : public BaseQuestProgressBadge {
public:
    void Refresh() override;

    static void Describe(TypeDescription<BiscaneClimbEventProgressBadge> type);

protected:
    bool CanShowContextAchievements(IEventModel &model) override {
        const IBiscaneClimbSubQuestModel *tier = CurrentTier(model);
        return tier && (IsIn(*tier, EventTaskState::InProgress) || IsIn(*tier, EventTaskState::Won));
    }
    // Needs a tier in progress as well as the inherited check for wins, so a tier already won
    // doesn't slide further.
    bool CanShowContextPreGameSlider(IEventModel &model) override {
        const IBiscaneClimbSubQuestModel *tier = CurrentTier(model);
        return tier && IsIn(*tier, EventTaskState::InProgress) && CanShowWinProgress(model);
    }
    bool CanShowLoseProgress(IEventModel &model) override {
        const IBiscaneClimbSubQuestModel *tier = CurrentTier(model);
        return tier && IsIn(*tier, EventTaskState::Lost) && BaseQuestProgressBadge::CanShowLoseProgress(model);
    }

private:
    static bool IsIn(const IBiscaneClimbSubQuestModel &tier, EventTaskState state) {
        return tier.CurrentModelTaskState() == state;
    }
    // Null if the current level doesn't count for the climb.
    static IBiscaneClimbSubQuestModel *CurrentTier(const IEventModel &model);
    void OnLoadBiscane(const Ref<Sprite> &sprite);
    void OnBiscaneClimbThemeDataLoaded(BiscaneClimbThemeData *theme) const;
    void ShowBiscane(Sprite *sprite) const;

    Ref<Label> progressTmp;
    Ref<BiscaneClimbTierProgress> tierSelect;
    Ref<SceneObject> championTierImageObj;
    WeakReference regularBiscane;
    WeakReference championBiscane;
    std::vector<Ref<Image>> biscaneImages;

    bool isChamp = false;
};

// Returns null for another event's model, without a player or his level progression, and while
// side content is active. Callers treat null as nothing to show.
IBiscaneClimbSubQuestModel *BiscaneClimbEventProgressBadge::CurrentTier(const IEventModel &model) {
    const ServiceRef<User> user;
    const auto *levels = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
    const auto *climb = dynamic_cast<const IBiscaneClimbQuestModel *>(&model);
    return climb && levels && !levels->IsSideContentActive() ? climb->TryGetCurrentSubQuestModel() : nullptr;
}

void BiscaneClimbEventProgressBadge::Refresh() {
    auto *climb = ModelAs<IBiscaneClimbQuestModel>();
    const IBiscaneClimbSubQuestModel *tier = climb ? CurrentTier(*climb) : nullptr;
    if (!tier)
        return;
    isChamp = tier->SubQuestModelType() == BiscaneClimbSubQuestType::Champion;
    // The images stay invisible until their picture is loaded.
    for (const Ref<Image> &image : biscaneImages)
        image->SetColor(Color::White.WithAlpha(0));
    Services::Asset()
        ->Load<Sprite>(isChamp ? championBiscane : regularBiscane)
        ->WithValue(Delegate(this, &BiscaneClimbEventProgressBadge::OnLoadBiscane));
    // Outside the achievements the text counts one step further than the last progress: with
    // LastProgressInt() 3 and a goal of 7 it reads 4/7, in the achievements 3/7. An attempt that
    // hasn't been seen yet gives -1, which the extra step turns into 0/7.
    const int32_t ahead = Context() == ProgressBadgeContext::ACHIEVEMENTS ? 0 : 1;
    progressTmp->SetText(Format("{0}/{1}", tier->LastProgressInt() + ahead, tier->WinStreakGoal()));
    championTierImageObj->SetActive(isChamp);
    tierSelect->Host()->SetActive(!isChamp);
    if (!isChamp)
        tierSelect->Initialize(*climb);
}

// A null sprite leaves the images transparent, as Refresh made them. The regular picture is shown
// first and the theme is asked for afterwards, so the badge has a picture even if no theme arrives
// or the theme has no seasonal one.
void BiscaneClimbEventProgressBadge::OnLoadBiscane(const Ref<Sprite> &sprite) {
    if (!sprite)
        return;
    ShowBiscane(sprite.Get());
    const ServiceRef<IThemeService> themes;
    if (!isChamp && themes)
        themes->LoadThemeDataContainer(Delegate(this, &BiscaneClimbEventProgressBadge::OnBiscaneClimbThemeDataLoaded));
}

void BiscaneClimbEventProgressBadge::OnBiscaneClimbThemeDataLoaded(BiscaneClimbThemeData *theme) const {
    if (theme && theme->seasonalBiscaneSprite)
        ShowBiscane(theme->seasonalBiscaneSprite.Get());
}

// Sets full white together with the sprite, which undoes the zero alpha from Refresh.
void BiscaneClimbEventProgressBadge::ShowBiscane(Sprite *sprite) const {
    for (const Ref<Image> &image : biscaneImages) {
        image->SetSprite(sprite);
        image->SetColor(Color::White);
    }
}

void BiscaneClimbEventProgressBadge::Describe(TypeDescription<BiscaneClimbEventProgressBadge> type) {
    using Self = BiscaneClimbEventProgressBadge;
    type.Base<BaseQuestProgressBadge>()
        .Fields<&Self::progressTmp, &Self::tierSelect, &Self::championTierImageObj, &Self::regularBiscane,
                &Self::championBiscane, &Self::biscaneImages>();
}
DESCRIBED_TYPE(BiscaneClimbEventProgressBadge, "Tarrowby.BiscaneClimbEventProgressBadge")

}
