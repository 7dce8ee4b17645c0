/*
 * Fills the small views about golden keys and the champions' climb: a progress bar, a row of
 * prizes, a sticker and a glow. Each part reads the climb model in Setup and decides there whether
 * to be visible. Hiding works through the canvas group, so the parts' own objects stay active.
 * Nothing here follows the model, so texts and countdowns stay as they were until Setup runs
 * again.
 */
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"

#include "Game/EventKit/Popups/SimpleRewardHolderViewsContainer.h"
#include "Game/UI/Tooltips/Tooltips.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Controls/FillImages.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"

// Parts of the climb's popups that tell about the coming champions' climb. A BiscaneClimbComponentDriver passes them
// the climb.
namespace Tarrowby {

using namespace Norvex;
using enum BiscaneClimbSubQuestType;

// Holds the canvas group by which the parts show or hide. Its Describe lists that field once, and
// the derived types name this class as their base to include it.
class BiscaneClimbPart : public BindableModelComponent<IBiscaneClimbQuestModel *> {
public:
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<BiscaneClimbPart> type) {
        type.Base<AbstractBindableComponent>().Fields<&BiscaneClimbPart::canvasGroup>();
    }

protected:
    // Alpha alone would leave an invisible part that still takes taps, so input and raycasts are
    // switched along with it.
    void EnableCanvas(bool enable) const {
        canvasGroup->SetAlpha(enable ? 1 : 0);
        canvasGroup->SetInteractable(enable);
        canvasGroup->SetBlocksRaycasts(enable);
    }
    static void ShowForAWhile(SimpleTooltip &tooltip) { tooltip.Show(true, true, 1.7f); }

    Ref<CanvasGroup> canvasGroup;
};

static bool IsChampionClimbNow(const IBiscaneClimbQuestModel &climb) {
    // There may be no current tier; that counts as not being in the champions' climb.
    const IBiscaneClimbSubQuestModel *tier = climb.TryGetCurrentSubQuestModel();
    return tier && tier->SubQuestModelType() == Champion;
}

// Shows how many of the needed keys the player has.
static void ShowKeys(const IBiscaneClimbQuestModel &climb, SlicedFilledImage &fill, Label &text) {
    const int32_t keys = climb.InventoryGoldenKeysQuantity(), needed = climb.CurrencyRequirement();
    // 3 of 4 keys fill 0.75. A requirement of 0 would divide by zero and counts as met, so the bar
    // is full. The share isn't capped here: 5 of 4 gives 1.25.
    fill.SetFillAmount(needed > 0 ? float(keys) / float(needed) : 1);
    text.SetText(Format("{0}/{1}", keys, needed));
}

// --- Golden keys ---

class BiscaneClimbChampionProgressBar final : public BiscaneClimbPart {
public:
    void Setup(IBiscaneClimbQuestModel *const &climb) override {
        // Needs a champions' tier in the event, but not a current tier: with none running, the bar
        // shows even if ignoreChampionCheck is false.
        const bool isShown =
            climb && climb->TryGetSubQuestModelOfType(Champion) && (ignoreChampionCheck || !IsChampionClimbNow(*climb));
        EnableCanvas(isShown);
        if (!isShown)
            return;
        const auto texts = Services::Translation();
        ShowKeys(*climb, *goldenKeyProgressFillImage, *keyProgressLabel);
        if (!disableTooltip) {
            // The tooltip gets the whole requirement, not the number of keys still missing.
            toolTipText->SetText(texts->Translate("bclimb_gkb", climb->CurrencyRequirement()));
            ShowForAWhile(*simpleTooltip);
        }
        // Both texts get the same arrival time; only the choice of text depends on whether the
        // keys have unlocked the champions' tier.
        championClimbArrivesLabel->SetText(
            texts->Translate(climb->ChampionTierCurrencyUnlocked() ? "bclimb_infoGKeys" : "bclimb_infoGKno",
                             climb->GetHumanReadableChampionClimbArrivesInTime()));
    }

    static void Describe(TypeDescription<BiscaneClimbChampionProgressBar> type) {
        using Self = BiscaneClimbChampionProgressBar;
        type.Base<BiscaneClimbPart>()
            .Fields<&Self::disableTooltip, &Self::ignoreChampionCheck, &Self::goldenKeyProgressFillImage,
                    &Self::simpleTooltip, &Self::toolTipText, &Self::keyProgressLabel,
                    &Self::championClimbArrivesLabel>();
    }

private:
    bool disableTooltip = true;
    // True shows the bar during the champions' climb, too.
    bool ignoreChampionCheck = false;
    Ref<SlicedFilledImage> goldenKeyProgressFillImage;
    Ref<SimpleTooltip> simpleTooltip;
    Ref<Label> toolTipText;
    Ref<Label> keyProgressLabel;
    Ref<Label> championClimbArrivesLabel;
};
DESCRIBED_TYPE(BiscaneClimbChampionProgressBar, "Tarrowby.BiscaneClimbChampionProgressBar")

// --- The champions' prizes ---

class BiscaneClimbChampionRow final : public BiscaneClimbPart {
public:
    void Setup(IBiscaneClimbQuestModel *const &climb) override {
        if (!climb)
            return;
        // The preview asks for the champions' tier by type, since it need not be the current one,
        // and shows it only when their climb is next and unlocked. Otherwise the row follows the
        // current tier, and without one its alpha stays as it was.
        if (previewChampionRow) {
            const auto *champion = climb->TryGetSubQuestModelOfType(Champion);
            Show(climb->ChampionClimbTimeIsNext() && champion && champion->Unlocked() ? champion : nullptr);
        } else if (const auto *tier = climb->TryGetCurrentSubQuestModel()) {
            Show(tier->SubQuestModelType() == Champion ? tier : nullptr);
        }
    }

    static void Describe(TypeDescription<BiscaneClimbChampionRow> type) {
        using Self = BiscaneClimbChampionRow;
        type.Base<BiscaneClimbPart>().Fields<&Self::previewChampionRow, &Self::simpleRewardHolderViewsContainer>();
    }

private:
    void Show(const IBiscaneClimbSubQuestModel *tier) const {
        // Only the alpha changes here, unlike in EnableCanvas, so the group's input settings stay
        // as they are.
        canvasGroup->SetAlpha(tier ? 1 : 0);
        if (tier)
            SetupRewards(*tier);
    }
    void SetupRewards(const IBiscaneClimbSubQuestModel &tier) const {
        simpleRewardHolderViewsContainer->DisplayRewards(tier.GetCurrentTaskRewards(), tier.TaskRewardSeed());
    }

    // True shows the champions' prizes before their climb has begun.
    bool previewChampionRow = false;
    Ref<SimpleRewardHolderViewsContainer> simpleRewardHolderViewsContainer;
};
DESCRIBED_TYPE(BiscaneClimbChampionRow, "Tarrowby.BiscaneClimbChampionRow")

// --- The sticker ---

// Shows how many golden keys the player has for the champions' climb, or when it begins. A tap opens the climb's
// advert.
class BiscaneClimbChampionSticker final : public BiscaneClimbPart {
public:
    void Setup(IBiscaneClimbQuestModel *const &climb) override {
        // Kept even when the sticker is hidden, and cleared by a null climb, so that OnStickerTap
        // doesn't use an earlier model.
        climbModel = climb;
        const auto *champion = climb ? climb->TryGetSubQuestModelOfType(Champion) : nullptr;
        const auto *tier = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
        // Unlike the progress bar, the sticker also needs a current tier, whose joining period
        // goes to TryShowTooltip below.
        const bool isShown = champion && tier && tier->SubQuestModelType() != Champion;
        EnableCanvas(isShown);
        if (!isShown)
            return;
        const bool hasEnough = climb->ChampionTierCurrencyUnlocked();
        // The two objects exclude each other, and only the labels of the visible one are filled.
        enoughKeysObj->SetActive(hasEnough);
        keyCounterObj->SetActive(!hasEnough);
        if (hasEnough)
            enoughKeysDateLabel->SetText(ChampionClimbStartDate(*champion));
        else
            ShowKeys(*climb, *goldenKeyProgressFillImage, *goldenKeyProgressLabel);
        TryShowTooltip(champion->StartTimeMs(), tier->OptInVal());
    }

    static void Describe(TypeDescription<BiscaneClimbChampionSticker> type) {
        using Self = BiscaneClimbChampionSticker;
        type.Base<BiscaneClimbPart>()
            .Fields<&Self::goldenKeyProgressFillImage, &Self::goldenKeyProgressLabel, &Self::simpleTooltip,
                    &Self::simpleTooltipLabel, &Self::enoughKeysObj, &Self::keyCounterObj, &Self::enoughKeysDateLabel>()
            .Method<&Self::OnStickerTap>("OnStickerTap");
    }

private:
    void OnStickerTap() {
        if (climbModel)
            ShowClimbPopup<BiscaneClimbChampionAdPopupConfig>(*climbModel);
    }
    // Shows the time until the champions' climb, but only in the last few joining periods before it. Each of these
    // lasts optInWindow milliseconds.
    void TryShowTooltip(int64_t championStart, int64_t optInWindow) const {
        constexpr int64_t windowsBefore = 7;
        const int64_t left = championStart - DateTimeUtil::GetUnixTimeInMilliseconds();
        // Whole-number division rounds down: with periods of 1000 ms, 7999 ms left gives 7 and
        // shows the tooltip, while 8000 gives 8 and doesn't. A period of 0 skips the division,
        // which would fail, and shows the tooltip. Once the start has passed, left is negative and
        // the tooltip shows, too.
        if (optInWindow != 0 && left / optInWindow > windowsBefore)
            return;
        simpleTooltipLabel->SetText(ChampionClimbCountdown(left));
        ShowForAWhile(*simpleTooltip);
    }

    Ref<SlicedFilledImage> goldenKeyProgressFillImage;
    Ref<Label> goldenKeyProgressLabel;
    Ref<SimpleTooltip> simpleTooltip;
    Ref<Label> simpleTooltipLabel;
    Ref<SceneObject> enoughKeysObj;
    Ref<SceneObject> keyCounterObj;
    Ref<Label> enoughKeysDateLabel;

    Ref<IBiscaneClimbQuestModel> climbModel;
};
DESCRIBED_TYPE(BiscaneClimbChampionSticker, "Tarrowby.BiscaneClimbChampionSticker")

// A glow around a golden key that can be won.
class BiscaneClimbVfxGoldenKey final : public BiscaneClimbPart {
public:
    void Setup(IBiscaneClimbQuestModel *const &climb) override {
        // The canvas group may be unset here, whereas the other parts need theirs.
        if (canvasGroup)
            canvasGroup->SetAlpha(climb && climb->GoldenKeysEnabled() ? 1 : 0);
    }
    static void Describe(TypeDescription<BiscaneClimbVfxGoldenKey> type) { type.Base<BiscaneClimbPart>(); }
};
DESCRIBED_TYPE(BiscaneClimbVfxGoldenKey, "Tarrowby.BiscaneClimbVfxGoldenKey")

}
