/*
 * Fills the welcome screen's entries for two kinds of treasure hunt and limits one welcome
 * component to a single kind of model. Each item first lets WelcomeEventItem bind, then reads its
 * model through Hunt() and sets pictures and texts from the model's state; without a suitable
 * model it leaves the work to the base class. UpdateTimerOnSecond then keeps the timer's text
 * current. The first item sets its fixed closing texts in Bind, while the V2 item chooses its text
 * anew at each call of UpdateTimerOnSecond.
 */
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2SharedAssets.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeScreenPopup.h"
#include "Game/Welcome/WelcomeTemplateComponents.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// What the treasure hunts show on the welcome screen.

class TreasureHuntWelcomeEventItem final : public WelcomeEventItem {
    using Self = TreasureHuntWelcomeEventItem;

public:
    void Bind() override {
        WelcomeEventItem::Bind();
        if (!Hunt())
            return;
        using enum TreasureHuntState;
        const TreasureHuntState state = Hunt()->State();
        const auto texts = Services::Translation();
        // A negative index counts as the first chest. Without the max, -1 would become a huge
        // size_t, and the min below would pick the last picture.
        const size_t tier = size_t(std::max(Hunt()->CurrentTierIndex(), 0));
        // With four pictures, tier 6 gives min(6, 3) = 3, the last one. The check for an empty
        // list also keeps size() - 1 from wrapping around.
        if (boxImage && !chestSprites.empty())
            boxImage->SetSprite(chestSprites[std::min(tier, chestSprites.size() - 1)].Get());

        // In the other states the text is emptied and the picture switched off, so that nothing
        // remains from an earlier Bind.
        const bool hasLevel = state == InProgress || state == Win;
        ShowText(levelText, hasLevel ? texts->Translate("level_title_v0", Hunt()->GetRewardLevel()) : "");
        Switch(levelImage, hasLevel);
        if (banner)
            banner->SetActive(state == NotOptedIn);

        // The ticking stops first, and of the states below only InProgress starts it again.
        // Otherwise a countdown could overwrite the fixed texts of Lose and Win.
        FollowSeconds(false);
        Switch(eventTimer, state != NotOptedIn && state != ActionState);
        if (state == Lose)
            ShowText(eventTimer, texts->Translate("multiple_events_expired"));
        else if (state == Win)
            ShowText(eventTimer, texts->Translate("multiple_events_completed"));
        else if (state == InProgress) {
            FollowSeconds(true);
            // Writes the time at once instead of waiting for the next second. The Switch above
            // must have run before, because UpdateTimerOnSecond skips an inactive timer.
            UpdateTimerOnSecond();
        }
    }

    void OnPointerClick(PointerEvent &) override {
        if (IsInputBlocked() || !Hunt())
            return;
        CloseCurrentPopUpOnPointerClick();
        // The flow receives both callbacks, so it can block the welcome screen's input and must
        // free it again.
        Hunt()->ShowUIFlow([] { WelcomeScreenPopup::BlockInput(); }, [] { WelcomeScreenPopup::FreeInput(); });
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeEventItem>()
            .Fields<&Self::boxImage, &Self::chestSprites, &Self::levelText, &Self::levelImage, &Self::banner>();
    }

private:
    TreasureHuntGEMModel *Hunt() const { return ModelAs<TreasureHuntGEMModel>(); }
    void UpdateTimerOnSecond() override {
        if (!Hunt())
            return WelcomeEventItem::UpdateTimerOnSecond();
        // Bind switches the timer off in NotOptedIn and ActionState, and then no text is made for
        // it.
        if (eventTimer && eventTimer->Host()->IsActiveSelf())
            ShowText(eventTimer,
                     TimeFormat::SecondsToHumanReadable(Hunt()->GetTimeLeftInGoalWindow(), TimePrecision::Days));
    }

    Ref<Image> boxImage;
    // Indexed by the chest. The last picture is also used for all later chests.
    std::vector<Ref<Sprite>> chestSprites;
    Ref<Label> levelText;
    Ref<Image> levelImage;
    // Invites the player to begin.
    Ref<SceneObject> banner;
};
DESCRIBED_TYPE(TreasureHuntWelcomeEventItem, "Tarrowby.TreasureHuntWelcomeEventItem")

class TreasureHuntV2WelcomeEventItem final : public WelcomeEventItem {
    using Self = TreasureHuntV2WelcomeEventItem;

public:
    void Bind() override {
        WelcomeEventItem::Bind();
        if (!Hunt())
            return;
        if (eventImage && sharedAssets)
            eventImage->SetSprite(sharedAssets->CurrentChestSprite(*Hunt()));
        Switch(eventImage, true);
        // An empty text replaces the number of levels as soon as the task is no longer in
        // progress.
        ShowText(levelsLeftText,
                 Hunt()->TaskState() == EventTaskState::InProgress ? LevelsToGo(Hunt()->LevelsLeft()) : "");
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeEventItem>().Fields<&Self::sharedAssets, &Self::levelsLeftText>();
    }

private:
    ITreasureHuntV2GemModel *Hunt() const { return ModelAs<ITreasureHuntV2GemModel>(); }
    void UpdateTimerOnSecond() override {
        if (!Hunt())
            return WelcomeEventItem::UpdateTimerOnSecond();
        const auto texts = Services::Translation();
        // The state is read at each call, so a change from PROGRESS to CLAIM changes the text
        // without another Bind.
        switch (Hunt()->CurrentState()) {
        case PlayerFacingStates::PROGRESS:
            return ShowText(eventTimer, Hunt()->TaskTimerText());
        case PlayerFacingStates::CLAIM:
            return ShowText(eventTimer, texts->Translate("all_ready_to_claim"));
        case PlayerFacingStates::END:
            return ShowText(eventTimer, texts->Translate("Badge_end"));
        default:
            return ShowText(eventTimer, Hunt()->TimerText());
        }
    }

    Ref<TreasureHuntV2SharedAssets> sharedAssets;
    Ref<Label> levelsLeftText;
};
DESCRIBED_TYPE(TreasureHuntV2WelcomeEventItem, "Tarrowby.TreasureHuntV2WelcomeEventItem")

// Shown only for the first treasure hunt.
class TreasureHuntWelcomeEventComponent final : public WelcomeEventComponent {
public:
    using WelcomeEventComponent::ShouldShow;
    bool ShouldShow(IComponentHolder &model) const override {
        // The base class is asked only if the model is an ITreasureHuntGEMModel; for other models
        // the answer is false at once.
        return dynamic_cast<const ITreasureHuntGEMModel *>(&model) && WelcomeEventComponent::ShouldShow(model);
    }
    static void Describe(TypeDescription<TreasureHuntWelcomeEventComponent> type) {
        type.Base<WelcomeEventComponent>();
    }
};
DESCRIBED_TYPE(TreasureHuntWelcomeEventComponent, "Tarrowby.TreasureHuntWelcomeEventComponent")

}
