#include "Application/Tours/Finger.h"
#include "Application/Tours/Tour.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Game/UI/BackButton.h"
#include "Game/UI/PopupConfigs.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Window/Input.h"
#include "StandIns/Backend/LiveEvents/Calendar.h"
#include "StandIns/Phone/PhoneSheet.h"

#include <cstdio>

namespace Tarrowby {

namespace {

using StandIns::PhoneSheet;

void SwitchNothingOff(Tour &tour, const TourArguments &) {
    if (tour.Starts() > 0)
        throw TourFailure("It comes before everything else");
    tour.Folder().ForgetOwnContent();
    tour.Memory("player").Set("hasAll", true);
    tour.Memory("age").Set("isSecret", true);
    tour.Memory("account").Set("hasPlatform", true);
    tour.Memory("account").Set("mayRestore", true);
    tour.Memory("notifications").Set("asksOwner", true);
    tour.Backend().Steer<StandIns::Calendar>()->Choose(std::nullopt);
}

// That before a level, or after a won one.
bool IsCardOpen() {
    const Norvex::AbstractPopup *popup = Norvex::Services::Popup()->CurrentPopup();
    return popup &&
           (popup->Config()->type == CanvasViewType::PRE_LEVEL || popup->Config()->type == CanvasViewType::WIN_LEVEL);
}

// --- What must not happen while the player does nothing ---

class Onlooker final : public Target {
public:
    ~Onlooker() { EndLife(); }

    void OnFrame() {
        if (Sight::FlowState().empty())
            return;
        hasActed |= !Input::Touches().empty() || Input::AnyWentDown();
        const std::string question = PhoneSheet::Shown();
        SceneObject *popup = Sight::PopupOnTop();
        if (popup && popup != top) {
            if (!hasActed && top && top->IsActiveInHierarchy() && !isTopACard && !IsPrize(*popup) && !IsClosing(*top))
                Console::Error(
                    Format("{0} has opened over {1}, which nobody has answered", popup->Name(), top->Name()));
            if (!hasActed && !question.empty() && question == lastQuestion)
                Console::Error(Format("{0} has opened behind the phone's {1}", popup->Name(), question));
        }
        if (popup != top || question != lastQuestion)
            hasActed = false;
        top = popup;
        // What sells something for the level comes over its card.
        isTopACard = popup && IsCardOpen();
        lastQuestion = question;
    }

private:
    // It lies over what has brought it.
    static bool IsPrize(const SceneObject &object) {
        const auto *popup = object.GetComponent<Norvex::AbstractPopup>();
        return popup && popup->Config() && popup->Config()->type == CanvasViewType::UNIFIED_REWARD;
    }
    static bool IsClosing(const SceneObject &object) {
        const auto *popup = object.GetComponent<Norvex::AbstractPopup>();
        return popup && (popup->Hiding() || !popup->IsOpen());
    }

    Ref<SceneObject> top;
    bool isTopACard = false;
    bool hasActed = false;
    std::string lastQuestion;
};
constinit ProcessWide<Onlooker> onlooker;

void PostOnlooker(Tour &tour) {
    if (tour.SwitchesNothingOff())
        FrameLoop::Current().AddStep(FramePhase::LateUpdate, Delegate(&onlooker.Get(), &Onlooker::OnFrame));
}

// --- What comes by itself ---

// Its cross; without one, the lowest button.
std::optional<Vector2> WayOnFrom(const SceneObject &popup) {
    std::optional<Vector2> lowest;
    for (const Button *button : popup.GetComponentsInChildren<Button>()) {
        const Sight::Aim aim = Sight::AimAt(*button->Host());
        if (!aim.obstacle.empty())
            continue;
        if (button->GetComponent<CloseCross>() || button->Name() == "btn-close")
            return aim.point;
        if (!lowest || aim.point->y < lowest->y)
            lowest = aim.point;
    }
    return lowest;
}

void LookAt(Tour &tour, const SceneObject &popup) {
    tour.TakePicture("by-itself-" + Replace(popup.Name(), "(Clone)", ""));
    if (const Objection faults = Sight::FindOverflows() + Sight::FindCoveredTexts(); !faults.empty())
        throw TourFailure(faults);
}

void GoOnThroughPopups(Tour &tour, const TourArguments &with) {
    std::vector<std::string> names;
    Ref<SceneObject> last;
    tour.WaitUntil(
        [&]() -> Objection {
            // Who looks less often sees each popup at rest, and takes no pause between two for the end.
            tour.Wait(TimeSpan::FromSeconds(1));
            SceneObject *popup = Sight::PopupOnTop();
            if (popup ? IsCardOpen() : Sight::FlowState() == "Wait for Input")
                return {};
            if (popup && last != popup) {
                // Those of campaigns slide in slowly.
                tour.Wait(TimeSpan::FromSeconds(1));
                if (popup != Sight::PopupOnTop())
                    return "The popups keep changing";
                names.push_back(Replace(popup->Name(), "(Clone)", ""));
                LookAt(tour, *popup);
            }
            last = popup;
            if (names.size() > size_t(with.Number(0)))
                throw TourFailure("By themselves came " + Join(", ", names));
            if (const std::optional<Vector2> way = popup ? WayOnFrom(*popup) : std::nullopt)
                Finger(tour).Tap(*way);
            return Format("The flow stays in \"{0}\"", Sight::FlowState());
        },
        Tour::patience);
    std::printf("%zu popups have come by themselves%s\n", names.size(),
                (names.empty() ? "" : ": " + Join(", ", names)).c_str());
}

const TourVocabulary playerWords(
    "As a player has it",
    {{"play as a player does",
      "before everything else: nothing is switched off, events have their days; each tap must do something, no text "
      "may "
      "be covered, and no popup opens over one that nobody has answered",
      SwitchNothingOff},
     {"go on through at most NUMBER popups",
      "closes what comes by itself, and names it, until the map is at rest or a level's card is open",
      GoOnThroughPopups}},
    {}, PostOnlooker);

}

}
