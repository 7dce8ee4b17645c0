/*
 * Draws the parts of the crown race popup: the crown of the last win, the player's goals, the
 * trophy table, the overlays and the containers around an offer. The components get the model in
 * Setup and cast it to the interface or class they need. The crown's component triggers its
 * animator in ProcessAnimations, then follows the trophies' flight through OnProgressAnimStart and
 * OnProgressAnimEnd until it hides itself. The current goal is judged by LastEventProgress, so it
 * changes only once that has been refreshed. Crown and chest pictures are looked up by type name
 * in one component.
 */
#include "Game/EventKit/Contests/PVPStateBinders.h"
#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/LiveEvents/CrownRace/CrownRacePVPModel.h"
#include "Game/Store/Offers/PVPOffersContentBinder.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"

// The parts of the crown race's popups.
namespace Tarrowby {

using namespace Norvex;

// --- Pictures ---

class CrownRacePVPImageDataStateBinder final : public Component, public ICrownRacePVPImageDataStateBinder {
public:
    struct ImageData {
        std::string type;
        Ref<Sprite> chestSprite;
        Ref<Sprite> crownSprite;
        static void Describe(TypeDescription<ImageData> type) {
            type.Fields<&ImageData::type, &ImageData::chestSprite, &ImageData::crownSprite>();
        }
    };

    void SetCrownImage(Image *image, std::string_view type) const override {
        Show(image, type, &ImageData::crownSprite);
    }
    void SetChestImage(Image *image, std::string_view type) const override {
        Show(image, type, &ImageData::chestSprite);
    }

    static void Describe(TypeDescription<CrownRacePVPImageDataStateBinder> type) {
        type.Base<Component>().Fields<&CrownRacePVPImageDataStateBinder::imageData>();
    }

private:
    void Show(Image *image, std::string_view type, Ref<Sprite> ImageData::*which) const {
        // An entry without the wanted picture is passed over, so a type may have its crown in one
        // entry and its chest in another. Given "gold" with a chest alone and then "gold" with a
        // crown, SetCrownImage takes the second.
        const auto found = std::ranges::find_if(
            imageData, [&](const ImageData &data) { return data.type == type && bool(data.*which); });
        // With no match, the image keeps the picture it had.
        if (image && !type.empty() && found != imageData.end())
            image->SetSprite(((*found).*which).Get());
    }

    std::vector<ImageData> imageData;
};
DESCRIBED_TYPE(CrownRacePVPImageDataStateBinder, "Tarrowby.CrownRacePVPImageDataStateBinder")

// --- The last win ---

// Shows the crown and the trophies of the last win, which then fly to the player's row. Its animator has the states
// "Wait Trophy Collection" and "Idle".
class CrownRacePVPCrownAnimStateBinder final : public PVPPopupComponent,
                                               public IPVPAnimatingComponent,
                                               public IPVPLeaderboardItemAnimObserver {
public:
    void Setup(IEventModel *const &model) override {
        PVPPopupComponent::Setup(model);
        // The host stays hidden until ProcessAnimations finds a race and an active parent.
        Host()->SetActive(false);
        SetOverlay(false);
        progressModel = std::make_shared<TweenedValueModel>(0, 1.f);
        progressModel->SetUIValue(progressCount);
        // The updater gets a bare pointer, so progressModel has to hold the model for as long as
        // it is the target.
        if (progressUpdater)
            progressUpdater->SetTarget(progressModel.get());
    }

    // Reports completion at the end even if there is no crown to show. With a crown,
    // onAnimComplete is held back by the wait for the animator's state.
    Routine ProcessAnimations(Action onAnimComplete) override {
        const auto *race = ModelAs<IPVPCrownAnim>();
        const std::string crown = race ? race->LastCrownReceived() : "";
        if (race && parentObject && parentObject->IsActiveInHierarchy()) {
            Host()->SetActive(true);
            // An empty trigger name, like an empty crown, means that nothing is animated.
            if (const std::string trigger = TriggerFor(*race); crownAnimator && !crown.empty() && !trigger.empty()) {
                if (imageData)
                    imageData->SetCrownImage(crownImage.Get(), crown);
                if (trophyText)
                    trophyText->SetText(ToText(race->LastTrophiesReceived()));
                SetOverlay(true);
                crownAnimator->SetTrigger(trigger);
                // The names are compared, not the cases, so a goal trigger with the same name as
                // animTriggerWithoutGoal would play no pulse.
                if (trigger != animTriggerWithoutGoal)
                    PlayPulse(*race);
                const Delegate<bool()> isReady(
                    this, [this] { return crownAnimator->CurrentState().Is("Wait Trophy Collection"); });
                co_await WaitForContent(isReady, "the crown's state Wait Trophy Collection");
            }
        }
        onAnimComplete();
    }
    void AnimationsComplete() override {}
    void CancelAnimations() override {
        // HideWhenIdle may still be waiting. It is stopped so that it can't hide the host later,
        // when a new animation has begun.
        ending.Stop();
        Host()->SetActive(false);
    }
    int32_t animPriority() const override { return 2; }

    int32_t ProgressCount() const override { return progressCount; }
    void SetProgressCount(int32_t count) override { progressCount = count; }
    void OnProgressAnimStart() override {
        if (crownAnimator)
            crownAnimator->SetTrigger("CollectTrophies");
        // Counts the shown number down by the trophies that fly off: a shown 100 with a
        // progressCount of 100 goes to 0.
        if (progressModel)
            progressModel->AddUIValue(-progressCount);
    }
    void OnProgressAnimEnd() override {
        // HideWhenIdle reads crownAnimator unchecked, so it is started only past this test.
        if (!crownAnimator || !Host()->IsActiveInHierarchy())
            return;
        crownAnimator->SetTrigger("EndCollectTrophies");
        // Kept so that CancelAnimations can stop it.
        ending = StartRoutine(HideWhenIdle());
    }

    static void Describe(TypeDescription<CrownRacePVPCrownAnimStateBinder> type) {
        using Self = CrownRacePVPCrownAnimStateBinder;
        type.Base<PVPPopupComponent>()
            .Fields<&Self::parentObject, &Self::imageData, &Self::crownAnimator, &Self::animTriggerWithGoal,
                    &Self::animTriggerWithGoalWithOffer, &Self::animTriggerWithoutGoal, &Self::pulseAnim,
                    &Self::pulseAnimWithOffer, &Self::crownImage, &Self::trophyText, &Self::overlay,
                    &Self::progressUpdater>();
    }

private:
    // A trigger with a goal needs crowns gained since the last refresh and a goal still open. From
    // 2 to 3 crowns with an open goal gives animTriggerWithGoal, or animTriggerWithGoalWithOffer
    // if there is an offer; from 3 to 3 gives animTriggerWithoutGoal.
    std::string TriggerFor(const IPVPCrownAnim &race) const {
        if (race.LastEventProgress() >= race.EventProgress() || race.IsFinishedPersonalGoals())
            return animTriggerWithoutGoal;
        return race.CurrentOffer() ? animTriggerWithGoalWithOffer : animTriggerWithGoal;
    }
    void PlayPulse(const IPVPCrownAnim &race) const {
        // The offer is tested as in TriggerFor, so that pulse and trigger belong to the same case.
        // An unset clip is skipped.
        if (const Ref<ClipPlayer> &pulse = race.CurrentOffer() ? pulseAnimWithOffer : pulseAnim) {
            pulse->Rewind();
            pulse->Play();
        }
    }
    void SetOverlay(bool isOn) const {
        if (overlay)
            overlay->SetActive(isOn);
    }
    // Keeps the host active until the animator is back in Idle, so that the closing animation can
    // be seen.
    Routine HideWhenIdle() {
        const Delegate<bool()> isIdle(this, [this] { return crownAnimator->CurrentState().Is("Idle"); });
        co_await WaitForContent(isIdle, "the crown's state Idle");
        Host()->SetActive(false);
    }

    Ref<SceneObject> parentObject;
    Ref<CrownRacePVPImageDataStateBinder> imageData;
    Ref<Animator> crownAnimator;
    std::string animTriggerWithGoal;
    std::string animTriggerWithGoalWithOffer;
    std::string animTriggerWithoutGoal;
    Ref<ClipPlayer> pulseAnim;
    Ref<ClipPlayer> pulseAnimWithOffer;
    Ref<Image> crownImage;
    Ref<Label> trophyText;
    // Goes on with the crown; in this class only Setup turns it off.
    Ref<SceneObject> overlay;
    Ref<PVPProgressUpdater> progressUpdater;

    std::shared_ptr<TweenedValueModel> progressModel;
    int32_t progressCount = 0;
    Routine ending;
};
DESCRIBED_TYPE(CrownRacePVPCrownAnimStateBinder, "Tarrowby.CrownRacePVPCrownAnimStateBinder")

// --- The player's own goals ---

class CrownRacePVPPersonalGoalsStateBinder final : public PVPPopupComponent, public IPVPAnimatingComponent {
public:
    void Setup(IEventModel *const &model) override {
        PVPPopupComponent::Setup(model);
        ShowGoal();
        const auto *race = ModelAs<IPVPPersonalGoal>();
        // Hidden once the goals are finished, which the testers' switch also brings about. Without
        // a race it is made visible.
        if (hideNoGoals)
            hideNoGoals->SetActive(!race || !race->FinishedPersonalGoals(race->LastEventProgress()));
    }
    // Has nothing of its own to play, so it reports completion at once.
    Routine ProcessAnimations(Action onAnimComplete) override {
        onAnimComplete();
        co_return;
    }
    // Shows the next goal if this one was reached.
    void AnimationsComplete() override { ShowGoal(); }
    // A cancelled run redraws too, so the goal is brought up to date even if the animations were
    // cut short.
    void CancelAnimations() override { ShowGoal(); }
    int32_t animPriority() const override { return 1; }

    static void Describe(TypeDescription<CrownRacePVPPersonalGoalsStateBinder> type) {
        using Self = CrownRacePVPPersonalGoalsStateBinder;
        type.Base<PVPPopupComponent>()
            .Fields<&Self::imageData, &Self::chestImage, &Self::crownImage, &Self::hideNoGoals>();
    }

private:
    // The crown is the same for all goals, while the chest belongs to the current one. With goals
    // at 3 and 6 crowns, a last progress of 2 shows the first chest and 3 the second.
    void ShowGoal() const {
        const auto *race = ModelAs<IPVPPersonalGoal>();
        if (!race || !imageData)
            return;
        const int32_t milestone = race->GetPersonalRewardsMilestone(race->LastEventProgress());
        imageData->SetCrownImage(crownImage.Get(), race->PersonalGoalsCrownType());
        imageData->SetChestImage(chestImage.Get(), race->GetChestTypeForMilestone(milestone));
    }

    Ref<CrownRacePVPImageDataStateBinder> imageData;
    Ref<Image> chestImage;
    Ref<Image> crownImage;
    Ref<SceneObject> hideNoGoals;
};
DESCRIBED_TYPE(CrownRacePVPPersonalGoalsStateBinder, "Tarrowby.CrownRacePVPPersonalGoalsStateBinder")

// One of them on the page that lists all: how many crowns it needs, and its chest.
class CrownRacePVPGoalStateBinder final : public PVPPopupComponent {
public:
    void Setup(IEventModel *const &model) override {
        PVPPopupComponent::Setup(model);
        const auto *race = ModelAs<CrownRacePVPModel>();
        const int32_t needed = race ? race->GetCrownRequirementForMilestone(milestone) : 0;
        Host()->SetActive(needed > 0);
        // A missing race gives 0 as well, so past this point race isn't null.
        if (needed < 1)
            return;
        crownsText->SetText(ToText(needed));
        descriptionText->SetText(Services::Translation()->Translate(descriptionKey, needed));
        imageData->SetChestImage(chestImage.Get(), race->GetChestTypeForMilestone(milestone));
    }

    static void Describe(TypeDescription<CrownRacePVPGoalStateBinder> type) {
        using Self = CrownRacePVPGoalStateBinder;
        type.Base<PVPPopupComponent>()
            .Fields<&Self::milestone, &Self::imageData, &Self::crownsText, &Self::chestImage, &Self::descriptionText,
                    &Self::descriptionKey>();
    }

private:
    // Its index among the goals.
    int32_t milestone = 0;
    Ref<CrownRacePVPImageDataStateBinder> imageData;
    Ref<Label> crownsText;
    Ref<Image> chestImage;
    Ref<Label> descriptionText;
    std::string descriptionKey;
};
DESCRIBED_TYPE(CrownRacePVPGoalStateBinder, "Tarrowby.CrownRacePVPGoalStateBinder")

// --- Info and progress bar ---

// Shows the trophies of each entry in the trophy table.
class CrownRacePVPInfoStateBinder final : public PVPPopupComponent {
public:
    void Setup(IEventModel *const &model) override {
        PVPPopupComponent::Setup(model);
        const auto *race = ModelAs<CrownRacePVPModel>();
        // A label's position is the index of the table entry it shows. Labels past the end of the
        // table show 0, and an unset one is skipped without moving the others.
        for (size_t i = 0; race && i < trophyTexts.size(); ++i)
            if (trophyTexts[i])
                trophyTexts[i]->SetText(ToText(race->GetNumTrophiesAtIndex(int32_t(i))));
    }
    static void Describe(TypeDescription<CrownRacePVPInfoStateBinder> type) {
        type.Base<PVPPopupComponent>().Fields<&CrownRacePVPInfoStateBinder::trophyTexts>();
    }

private:
    std::vector<Ref<Label>> trophyTexts;
};
DESCRIBED_TYPE(CrownRacePVPInfoStateBinder, "Tarrowby.CrownRacePVPInfoStateBinder")

// Hides the overlays once the bars have filled up.
class CrownRacePVPEventProgressBarStateBinder final : public PVPEventProgressBarStateBinder {
public:
    void AnimationsComplete() override {
        // The overlays go off after the base class has finished its own part.
        PVPEventProgressBarStateBinder::AnimationsComplete();
        for (const Ref<SceneObject> &overlay : overlays)
            if (overlay)
                overlay->SetActive(false);
    }
    static void Describe(TypeDescription<CrownRacePVPEventProgressBarStateBinder> type) {
        type.Base<PVPEventProgressBarStateBinder>().Fields<&CrownRacePVPEventProgressBarStateBinder::overlays>();
    }

private:
    std::vector<Ref<SceneObject>> overlays;
};
DESCRIBED_TYPE(CrownRacePVPEventProgressBarStateBinder, "Tarrowby.CrownRacePVPEventProgressBarStateBinder")

// --- The offer ---

// Shows or hides parts of the popup, depending on whether there is an offer and whether goals are left.
class CrownRacePVPOffersContentBinder final : public PVPOffersContentBinder {
public:
    struct ActiveData {
        Ref<SceneObject> container;
        // An entry hides its container unless this is set.
        bool visible = false;
        static void Describe(TypeDescription<ActiveData> type) {
            type.Fields<&ActiveData::container, &ActiveData::visible>();
        }
    };

    void HideContainers() override {
        // The base class goes first, so the lists below have the last word on a container that
        // both change.
        PVPOffersContentBinder::HideContainers();
        const auto *race = ModelAs<IPVPPersonalGoal>();
        if (!race)
            return;
        const bool isDone = race->FinishedPersonalGoals(race->LastEventProgress());
        // One of the four lists is applied: with no offer and goals left it is noOffersHasGoals.
        // Containers missing from that list are not touched here, so one that differs between the
        // cases needs an entry in each.
        const auto &withOffer = isDone ? hasOffersNoGoals : hasOffersHasGoals;
        const auto &withoutOffer = isDone ? noOffersNoGoals : noOffersHasGoals;
        for (const ActiveData &data : HasOffer() ? withOffer : withoutOffer)
            if (data.container)
                data.container->SetActive(data.visible);
    }

    static void Describe(TypeDescription<CrownRacePVPOffersContentBinder> type) {
        using Self = CrownRacePVPOffersContentBinder;
        type.Base<PVPOffersContentBinder>()
            .Fields<&Self::noOffersNoGoals, &Self::noOffersHasGoals, &Self::hasOffersNoGoals,
                    &Self::hasOffersHasGoals>();
    }

private:
    std::vector<ActiveData> noOffersNoGoals;
    std::vector<ActiveData> noOffersHasGoals;
    std::vector<ActiveData> hasOffersNoGoals;
    std::vector<ActiveData> hasOffersHasGoals;
};
DESCRIBED_TYPE(CrownRacePVPOffersContentBinder, "Tarrowby.CrownRacePVPOffersContentBinder")

}
