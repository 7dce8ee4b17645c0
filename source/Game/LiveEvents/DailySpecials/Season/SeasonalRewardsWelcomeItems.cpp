/*
 * Binds quest models to tiles of the welcome screen and turns a click into a tab choice on the
 * daily specials' quest model. The two event items read their model through ModelAs when they bind
 * and write a progress bar and labels from it. On a click, the base handler runs first and the tab
 * is set after it. The featured-event binder keeps no model and looks its quest up by a configured
 * id at the click.
 */
#include "Game/LiveEvents/DailySpecials/Season/ISeasonalQuestItems.h"
#include "Game/LiveEvents/DailySpecials/Season/ISeasonalRewardsViews.h"
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsFeatures.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The tiles of the daily specials and of their season's rewards on the welcome screen. Both open the same popup, each
// on its own tab.

class DailySpecialsV2EventItem final : public WelcomeEventItem {
    using Self = DailySpecialsV2EventItem;

public:
    // FindTask reads the model through ModelAs, so the base has to be given the new one first.
    void Setup(IComponentHolder &newModel) override {
        WelcomeEventItem::Setup(newModel);
        FindTask();
    }

    // A model of another kind ends this before the base binds, so the tile is then left as it was.
    void Bind() override {
        const auto *daily = ModelAs<IDailySpecialsV2MainQuestModel>();
        if (!daily)
            return Services::GetLogger<Self>().Warn("Tried to bind DailySpecialsV2EventItem with null quest model.");
        WelcomeEventItem::Bind();
        // Looked up again so that a second Bind without a new Setup shows the present task. The
        // lines below choose by whether it is null.
        FindTask();
        // When the day's tasks are done, the last goal is shown as reached.
        const int32_t wanted = task ? daily->CurrentTaskWinsRequired() : daily->LastCompletedGoal();
        // Without a task both numbers are the same: a last goal of 5 reads "5/5", and the bar is
        // full.
        const int32_t won = task ? daily->CurrentTaskWins() : wanted;
        if (progressFill)
            progressFill->SetFillAmount(task ? task->Progress() : 1);
        ShowText(progressText, Format("{0}/{1}", won, wanted));
        ShowText(bannerText, Services::Translation()->TranslatePlural(descriptionTextTranslationKey, wanted, wanted));
        Switch(bannerText, true);
    }

    void OnPointerClick(PointerEvent &event) override {
        WelcomeEventItem::OnPointerClick(event);
        if (auto *daily = ModelAs<IDailySpecialsV2MainQuestModel>())
            daily->SetTabIndex(IDailySpecialsV2MainQuestModel::DAILY_TAB);
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeEventItem>()
            .Fields<&Self::progressFill, &Self::progressText, &Self::descriptionTextTranslationKey>();
    }

private:
    // Leaves the task null if the model is of another kind as well as when no task is current.
    // Bind rules out the first case before it goes by the second.
    void FindTask() {
        const auto *daily = ModelAs<IDailySpecialsV2MainQuestModel>();
        task = daily ? daily->CurrentTask() : nullptr;
    }
    // Falls back to the daily title if the model is of another kind or its season isn't visible.
    void BindTitleText() override {
        const auto *daily = ModelAs<IDailySpecialsV2MainQuestModel>();
        ShowText(eventTitle,
                 Services::Translation()->Translate(daily && daily->SeasonVisible() ? "daily_specials_v2_title_seasonal"
                                                                                    : "daily_specials_v2_title_daily"));
    }

    Ref<Image> progressFill;
    Ref<Label> progressText;
    std::string descriptionTextTranslationKey;

    // Not among the described fields; FindTask sets it on Setup and on Bind.
    Ref<IQuestModel> task;
};
DESCRIBED_TYPE(DailySpecialsV2EventItem, "Tarrowby.DailySpecialsV2EventItem")

class SeasonalRewardEventItem final : public WelcomeEventItem {
    using Self = SeasonalRewardEventItem;

public:
    // The base binds first, so without a season or its daily quest the common parts are still
    // bound, while the progress and tier stay as they were.
    void Bind() override {
        WelcomeEventItem::Bind();
        const auto *season = ModelAs<ISeasonalRewardsMainQuestModel>();
        if (!season || !season->DailyQuestModel())
            return;
        // Items gathered beyond the last goal don't count, so the numbers can't run past it.
        const int32_t progress = std::min(season->SeasonalQuestItems(), season->MaxProgress());
        // Progress is shown within the current tier, not from the season's start. If 16 items fall
        // in tier 1, and the goals of tiers 0 and 1 are 10 and 25, then reached is 10, wanted is
        // 15 and the text is "6/15". In tier 0 the goal of tier -1 is asked for.
        const int32_t tier = season->GetTierFromProgress(progress);
        const int32_t reached = season->GetGoalFromTier(tier - 1);
        const int32_t wanted = season->GetGoalFromTier(tier) - reached;
        // True if there is nothing more to gather.
        const bool isThrough = wanted == 0 && progress == reached;
        ShowText(progressText, isThrough ? "" : Format("{0}/{1}", progress - reached, wanted));
        // Tiers count from 0 but are shown from 1, up to the highest: with a maximum of 5, tier 4
        // shows 5 and tier 5 shows 5 too.
        ShowText(seasonTier, ToText(std::min(tier + 1, season->MaxPossibleTier())));
        // When all is gathered, wanted is 0, so the full bar is set without dividing by it.
        if (progressFill)
            progressFill->SetFillAmount(isThrough ? 1 : float(progress - reached) / float(wanted));
    }

    // The daily model is fetched before the base handler runs, so the tab choice doesn't depend on
    // which model this item has afterwards.
    void OnPointerClick(PointerEvent &event) override {
        const auto *season = ModelAs<ISeasonalRewardsMainQuestModel>();
        const Ref<IDailySpecialsV2MainQuestModel> daily = season ? season->DailyQuestModel() : nullptr;
        WelcomeEventItem::OnPointerClick(event);
        if (daily)
            daily->SetTabIndex(IDailySpecialsV2MainQuestModel::SEASON_TAB);
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeEventItem>().Fields<&Self::progressFill, &Self::progressText, &Self::seasonTier>();
    }

private:
    Ref<Image> progressFill;
    Ref<Label> progressText;
    Ref<Label> seasonTier;
};
DESCRIBED_TYPE(SeasonalRewardEventItem, "Tarrowby.SeasonalRewardEventItem")

class WelcomeFeaturedSeasonalRewards final : public WelcomeFeaturedEventQuestComponentBinder {
    using Self = WelcomeFeaturedSeasonalRewards;

public:
    // With no quest manager, or no quest found for the id, the click still does what the base does
    // and just no tab is chosen.
    void OnPointerClick(PointerEvent &event) override {
        WelcomeFeaturedEventQuestComponentBinder::OnPointerClick(event);
        const ServiceRef<IQuestModelManager> quests;
        if (auto *daily = quests ? quests->GetQuestById<IDailySpecialsV2MainQuestModel>(mainQuestId) : nullptr)
            daily->SetTabIndex(tabIndex);
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeFeaturedEventQuestComponentBinder>().Fields<&Self::mainQuestId, &Self::tabIndex>();
    }

private:
    std::string mainQuestId;
    // Counted as DAILY_TAB and SEASON_TAB are, since it goes to the same SetTabIndex.
    int32_t tabIndex = 0;
};
DESCRIBED_TYPE(WelcomeFeaturedSeasonalRewards, "Tarrowby.WelcomeFeaturedSeasonalRewards")

void DailySpecialV2Feature::Describe(TypeDescription<DailySpecialV2Feature> type) { type.Interface<IFeature>(); }
void SeasonalRewardsFeature::Describe(TypeDescription<SeasonalRewardsFeature> type) { type.Interface<IFeature>(); }
DESCRIBED_TYPE(DailySpecialV2Feature, "Tarrowby.DailySpecialV2Feature")
DESCRIBED_TYPE(SeasonalRewardsFeature, "Tarrowby.SeasonalRewardsFeature")

}
