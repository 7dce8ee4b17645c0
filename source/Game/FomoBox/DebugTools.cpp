/*
 * Builds two debug pages on top of FomoBoxService: one to inspect and change the player's boxes,
 * the other to try out the threshold of broken pieces. Rows are bound to the service by getters
 * and setters, so an edit acts on the service itself. Values taken while building, such as the
 * number of boxes, go stale when boxes come or go, and the edits that change them therefore ask
 * for a rebuild. Smaller updates refresh a named part of the page, which works only while the
 * names on both sides match.
 */
#include "Game/FomoBox/FomoBoxConfig.h"
#include "Game/FomoBox/FomoBoxService.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

using BoxService = FomoBoxService;

static std::string DurationText(int64_t seconds) {
    return Norvex::TimeFormat::SecondsToStandardizedHumanReadable(seconds);
}

// Shows the boxes that the player has earned. Testers can add and remove boxes, and reset the guides.
class FomoBoxWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<FomoBoxWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"FomoBox"});
    }

private:
    void AddGuideSwitches(const DebugFormOf<BoxService> &boxes);
    void AddOwnedBoxes(const DebugFormOf<BoxService> &boxes, int32_t count);
    static void SetupWidgetWithBox(const DebugFormOf<BoxService> &details, int32_t boxIndex);

    // The index of the box to show when the widget is next rebuilt; -1 for the box whose timer is running.
    int32_t cachedSliderIndex = -1;
    // Counts from 0, while the slider shows it from 1.
    int32_t shownIndex = 0;
};
DESCRIBED_TYPE(FomoBoxWidget, "Tarrowby.FomoBoxWidget")

void FomoBoxWidget::BindOrGenerateUI(DebugForm &page) {
    // For edits that change what the page is built from, such as the number of boxes.
    const DebugRowOptions rebuilds{.then = AfterEdit::Rebuild};
    const auto boxes = page.First<BoxService>();
    boxes.Text([](const BoxService &service) {
        return Format("Enabled: {0}     Valid Clock: {1}", service.Enabled(), service.IsClockValid());
    });
    boxes.Text("MinLevel: {0}", [](const BoxService &service) { return service.DebugGetConfig().MinLevel; });
    boxes.Text("Choose Notif cooldown left: {0}", [](const BoxService &service) {
        return DurationText(service.RemainingChooseNotificationCooldownSeconds());
    });
    boxes.Button("Reset Choose Notif Cooldown", &BoxService::DebugResetChooseNotifCooldown, rebuilds);
    boxes.Text("Lifetime Owned Boxes: {0}", &BoxService::LifetimeOwnedBoxes);
    boxes.Text("Last Obtained Box Level: {0}", &BoxService::LastObtainedBoxLevel);
    AddGuideSwitches(boxes);

    const BoxService *const service = boxes.Get();
    // A missing service counts as no boxes, so the code further down that needs a box isn't
    // reached.
    const int32_t count = service ? int32_t(service->OwnedBoxes().size()) : 0;
    if (count > 0) {
        // Asks the service again whenever the caption is made, but keeps the count from the time
        // of building. With 3 boxes, the slider runs from -1 to 2 and the caption can read
        // "(-1/2)".
        const auto caption = [boxes, count] {
            return Format("Ftue Box Index ({0}/{1})", boxes.Get() ? boxes.Get()->FtueBoxIndex() : -1, count - 1);
        };
        boxes.Slider("Ftue Box Index", &BoxService::FtueBoxIndex, &BoxService::DebugSetFtueBoxIndex,
                     {.name = "ftueBoxSlider", .from = -1, .to = double(count - 1), .caption = caption});
    }
    const auto additions = boxes.Row();
    // Asked through a function rather than stored as a bool, so the buttons can follow the
    // inventory's present room.
    const auto hasRoom = [boxes] { return boxes.Get() && boxes.Get()->CanFitNewBoxInInventory(); };
    additions.Button("Get All Box Assets", &BoxService::DebugGenerateAndObtainAllBoxAssets,
                     {.usable = hasRoom, .then = AfterEdit::Rebuild});
    additions.Button("Get New Box",
                     [this](BoxService &now) {
                         now.DebugGenerateAndObtainNewBox();
                         // Takes the newest box to be the last in the list: if it is the third,
                         // the size is 3 and the index 2. The rebuild that follows then shows this
                         // box instead of the running one.
                         cachedSliderIndex = int32_t(now.OwnedBoxes().size()) - 1;
                     },
                     {.usable = hasRoom, .then = AfterEdit::Rebuild});
    // AddOwnedBoxes relies on this return. With a count of 0 its clamp would get the range 0 to
    // -1, which std::clamp doesn't allow.
    if (count == 0) {
        page.Text("No owned boxes");
        return;
    }
    boxes.Button("Remove all boxes", &BoxService::DebugRemoveAllBoxes, rebuilds);
    AddOwnedBoxes(boxes, count);
}

void FomoBoxWidget::AddGuideSwitches(const DebugFormOf<BoxService> &boxes) {
    // Resetting the start popup also resets the other guides.
    const auto setStartSeen = [](BoxService &service, bool seen) {
        service.SetDebugStartPopupSeen(seen);
        // Marking the start popup as seen leaves the other two guides alone; only a reset spreads
        // to them.
        if (seen)
            return;
        service.SetDebugInLevelFtueSeen(false);
        service.SetDebugPopupFtueSeen(false);
    };
    // Rebuilds because a reset changes the two switches below as well.
    boxes.Switch("Has seen Start Popup:", &BoxService::DebugStartPopupSeen, setStartSeen, {.then = AfterEdit::Rebuild});
    boxes.Switch("Has seen in level FTUE:", &BoxService::DebugInLevelFtueSeen, &BoxService::SetDebugInLevelFtueSeen);
    boxes.Switch("Has seen popup FTUE:", &BoxService::DebugPopupFtueSeen, &BoxService::SetDebugPopupFtueSeen,
                 {.then = AfterEdit::Rebuild});
}

// Needs a service and a count of at least 1, both of which BindOrGenerateUI has made sure of.
void FomoBoxWidget::AddOwnedBoxes(const DebugFormOf<BoxService> &boxes, int32_t count) {
    // Reads the wish and clears it in one step, so it holds for a single rebuild. Later rebuilds
    // go back to the running box.
    const int32_t wanted = std::exchange(cachedSliderIndex, -1);
    // Keeps the index inside the list. With 3 boxes, an index of -1 becomes 0 and one of 5 becomes
    // 2.
    shownIndex = std::clamp(wanted >= 0 ? wanted : boxes.Get()->CurrentBoxIndex(), 0, count - 1);
    // The getter adds 1 and the setter takes it off again: moving the slider to 3 stores index 2.
    // The change then refreshes "boxDataContainer", the name given to the part below.
    boxes.Slider(
        "Box", [this] { return shownIndex + 1; }, [this](int32_t number) { shownIndex = number - 1; },
        {.name = "boxSlider",
         .from = 1,
         .to = double(count),
         .refreshes = {"boxDataContainer"},
         .caption = [this, count] { return Format("Box ({0}/{1})", shownIndex + 1, count); }});
    // Reads shownIndex when the part is filled, not when it is declared, so a refresh shows the
    // box that the slider has just chosen.
    boxes.Part([this](const DebugFormOf<BoxService> &details) { SetupWidgetWithBox(details, shownIndex); },
               "boxDataContainer");
}

void FomoBoxWidget::SetupWidgetWithBox(const DebugFormOf<BoxService> &details, int32_t boxIndex) {
    const BoxService *const service = details.Get();
    const FomoBox *const box = service ? service->GetBoxAtIndex(boxIndex) : nullptr;
    // Covers both a missing service and an index that yields no box. Past this point, both
    // pointers can be used.
    if (!box) {
        details.Text(Format("Box {0}: Null", boxIndex));
        return;
    }
    const bool isRunning = boxIndex == service->CurrentBoxIndex();
    // Belongs to the current box, whichever box is shown, so it is used below only together with
    // isRunning.
    const int64_t timeLeft = service->CurrentBoxTimeLeft();
    std::string state;
    // Stays empty for a box that isn't the current one. For the current box, 0 seconds left gives
    // "Ready to open", while 90 gives "Currently opening" with the time in words.
    if (isRunning)
        state = timeLeft < 1 ? ": Ready to open" : Format(": Currently opening ({0} left)", DurationText(timeLeft));
    // This index counts from 0, unlike the slider's caption: the first of 3 boxes is "Box (1/3)"
    // there and "Box 0" here.
    details.Text(Format("Box {0}{1}", boxIndex, state));
    details.Text(Format("InstanceId: {0}", box->InstanceId));
    details.Text(Format("TierId: {0}", box->TierId));
    details.Text(Format("AssetKey: {0}", box->AssetKey));
    details.Text("Duration: " + DurationText(box->DurationSeconds));
    details.Text(Format("Coins: {0} - {1}", box->MinCoinCount, box->MaxCoinCount));
    details.Text(Format("Boosters: {0} - {1}", box->MinBoosterCount, box->MaxBoosterCount));
    details.Text(Format("TimedBoosters: {0} - {1}", box->MinTimedBoosterCount, box->MaxTimedBoosterCount));
    // Captures the index, not the pointer to the box. The index is only right for the list as it
    // was when the page was built, hence the rebuild after a removal.
    details.Button("Remove this Box", [boxIndex](BoxService &now) { now.DebugRemoveOwnedBox(boxIndex); },
                   {.then = AfterEdit::Rebuild});
    // The same limit as in the state text: a box that is ready to open has no timer left to end.
    if (isRunning && timeLeft >= 1)
        details.Button("End timer", &BoxService::DebugEndCurrentBoxTimer, {.then = AfterEdit::Rebuild});
}

// Shows how many pieces a move must break for a box, for any number of moves and any streak.
MENU_TOOL(FomoBoxCalculationWidget, "FomoBox/BrokenPiecesCalculation") {
    const auto boxes = page.First<BoxService>();
    // Every key typed in either number field recalculates the row named "resultLabel".
    const DebugRowOptions atEveryKey{.refreshes = {"resultLabel"}, .counts = EditCounts::AtEveryKey};
    // The setter does nothing on purpose: the number typed lives in this row alone, and the result
    // reads it from there. The streak below is different, as editing it changes the service's own
    // streak.
    const DebugRow moves =
        boxes.Number("Initial Move Count: ", &BoxService::DebugGetCurrentLevelMoveCount, [](int32_t) {}, atEveryKey);
    boxes.Number("Current Box streak: ", &BoxService::CurrentBoxStreak, &BoxService::DebugSetCurrentBoxStreak,
                 atEveryKey);
    using Config = FomoBoxConfig;
    // Works as one list because the six settings are members of the same type. The lambda copies
    // the member pointer by name, as it outlives this loop.
    for (const auto &[text, value] : {std::pair("Threshold adj pos: {0}", &Config::PieceThresholdAdjustmentPositive),
                                      std::pair("Threshold adj neg: {0}", &Config::PieceThresholdAdjustmentNegative),
                                      std::pair("Threshold min adj: {0}", &Config::MinPieceThresholdAdjustment),
                                      std::pair("Threshold max adj: {0}", &Config::MaxPieceThresholdAdjustment),
                                      std::pair("Threshold input a: {0}", &Config::PieceThresholdInputA),
                                      std::pair("Threshold input b: {0}", &Config::PieceThresholdInputB)})
        boxes.Text(text, [value = value](const BoxService &service) { return service.DebugGetConfig().*value; });
    // Joins the typed move count with the service's streak. By the formula in FomoBoxConfig and
    // its default values, 20 moves and a streak of 0 give exp(-0.95 * ln(20) + 5.6), or about 15.7
    // pieces.
    boxes.Text("Result: {0}",
               [moves](const BoxService &service) { return service.DebugGetMinBrokenPieces(moves.Number()); },
               {.name = "resultLabel"});
}

}
