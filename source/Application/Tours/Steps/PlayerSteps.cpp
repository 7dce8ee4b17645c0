#include "Application/Tours/Finger.h"
#include "Application/Tours/Tour.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Game/Flow/Greeting.h"
#include "Game/Flow/IGameController.h"
#include "Game/Hud/Banners/InGameBannerBinders.h"
#include "Game/UI/BackButton.h"
#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Sequences/ScriptablePopupSequencer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/Input.h"
#include "StandIns/Backend/LiveEvents/Calendar.h"
#include "StandIns/Phone/PhoneSheet.h"

#include <cstdio>

namespace Tarrowby {

namespace {

using StandIns::PhoneSheet;

void SwitchNothingOff(Tour &tour, const TourArguments &) {
    if (tour.Starts() > 0)
        throw TourFailure("This must be the first step of the tour");
    tour.Folder().ForgetOwnContent();
    tour.Memory("player").Set("hasAll", true);
    tour.Memory("age").Set("isSecret", true);
    tour.Memory("account").Set("hasPlatform", true);
    tour.Memory("account").Set("mayRestore", true);
    tour.Memory("notifications").Set("asksOwner", true);
    tour.Backend().Steer<StandIns::Calendar>()->Choose(std::nullopt);
}

bool IsOpen(int32_t type) {
    const Norvex::AbstractPopup *popup = Norvex::Services::Popup()->CurrentPopup();
    return popup && popup->Config()->type == type;
}
// Whether the card before a level, or after a won one, is open.
bool IsCardOpen() { return IsOpen(CanvasViewType::PRE_LEVEL) || IsOpen(CanvasViewType::WIN_LEVEL); }

// Whether this is the popup of prizes, which may open over the popup that has brought them.
bool IsPrize(const SceneObject &object) {
    const auto *popup = object.GetComponent<Norvex::AbstractPopup>();
    return popup && popup->Config() && popup->Config()->type == CanvasViewType::UNIFIED_REWARD;
}

// --- Popups that must not open while the player does nothing ---

class Onlooker final : public Target {
public:
    ~Onlooker() { EndLife(); }

    void OnFrame() {
        if (Sight::FlowState().empty())
            return;
        hasActed |= !Input::Touches().empty() || Input::AnyWentDown();
        const std::string question = PhoneSheet::Shown();
        SceneObject *popup = Sight::PopupOnTop();
        std::erase_if(open, [](const auto &one) { return !one || !one->IsActiveInHierarchy(); });
        // A popup that only reappears isn't new.
        const bool isNew = popup && std::ranges::count(open, popup, &Ref<SceneObject>::Get) == 0;
        if (isNew)
            open.emplace_back(popup);
        if (isNew && popup != top) {
            if (!hasActed && top && top->IsActiveInHierarchy() && !isTopACard && !IsPrize(*popup) && !IsClosing(*top))
                Console::Error(
                    Format("{0} has opened over {1}, which nobody has answered", popup->Name(), top->Name()));
            if (!hasActed && !question.empty() && question == lastQuestion)
                Console::Error(Format("{0} has opened behind the phone's {1}", popup->Name(), question));
        }
        // Each popup and each dialog of the phone needs an answer of its own. A dialog that closes has just been
        // answered, so hasActed stays.
        if (popup != top || (question != lastQuestion && !question.empty()))
            hasActed = false;
        top = popup;
        // A popup that opens over a level's card by itself is no error: it sells something for the level.
        isTopACard = popup && IsCardOpen();
        lastQuestion = question;
    }

private:
    static bool IsClosing(const SceneObject &object) {
        const auto *popup = object.GetComponent<Norvex::AbstractPopup>();
        return popup && (popup->Hiding() || !popup->IsOpen());
    }

    std::vector<Ref<SceneObject>> open;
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

// --- Popups that open by themselves ---

// Returns where to tap to leave the popup: on its cross, or on the lowest button if it has no cross or is the card of a
// won level.
std::optional<Vector2> WayOnFrom(const SceneObject &popup) {
    std::optional<Vector2> lowest;
    for (const Button *button : popup.GetComponentsInChildren<Button>()) {
        const Sight::Aim aim = Sight::AimAt(*button->Host());
        if (!aim.obstacle.empty())
            continue;
        const bool isCross =
            button->GetComponent<CloseCross>() || button->Name() == "btn-close" || button->Name() == "Back";
        if (isCross && !IsOpen(CanvasViewType::WIN_LEVEL))
            return aim.point;
        if (!lowest || aim.point->y < lowest->y)
            lowest = aim.point;
    }
    return lowest;
}

// Returns the popup's name. For the popups of campaigns, "CRMCanvas-ID-NAME", this is only NAME; the ID has 36
// characters.
std::string NameOf(const SceneObject &popup) {
    constexpr std::string_view campaign = "CRMCanvas-";
    constexpr size_t idLength = 37;
    const std::string &name = popup.Name();
    return name.starts_with(campaign) ? name.substr(std::min(campaign.size() + idLength, name.size()))
                                      : Replace(name, "(Clone)", "");
}

// The texts of the popups that have opened by themselves since the last level began.
List TextsSeen(Tour &tour) {
    const Dictionary memory = tour.Memory("by itself");
    if (!memory.Has("texts"))
        memory.Set("texts", List());
    return memory["texts"].AsList();
}

void LookAt(Tour &tour, const SceneObject &popup) {
    tour.TakePicture("by-itself-" + NameOf(popup));
    for (const std::string &text : Sight::TextsOf(popup))
        TextsSeen(tour).Add(text);
    if (const Objection faults = Sight::FindOverflows() + Sight::FindCoveredTexts(); !faults.empty())
        throw TourFailure(faults);
}

// Plays a second in few frames, since many tours spend most of their time here.
void LetASecondPass(Tour &tour) {
    for (int i = 0; i < 10; ++i)
        tour.Frame(TimeSpan::FromMilliseconds(100));
}

bool IsAtRest() {
    return Sight::FlowState() == GameControllerState::WAIT_FOR_INPUT_STATE && Norvex::ServiceRef<Greeting>()->IsOver();
}
bool IsAtCardOrMap(bool hasPopup) { return hasPopup ? IsCardOpen() : IsAtRest(); }
// False while a banner is shown: the level's tutorials begin only after it, and may open popups.
bool IsAtFirstMove(bool hasPopup) {
    const std::string flow = Sight::FlowState();
    const bool hasBanner = !Stage::Current().FindComponents<AbstractInGameBannerBinder>().empty();
    return !hasPopup && !hasBanner && (flow == "Show Game Tutorials" || flow == "Play Game");
}
bool IsAtNextLevel(bool hasPopup) { return hasPopup ? IsOpen(CanvasViewType::PRE_LEVEL) : IsAtRest(); }

// Whether the map shows a popup that may exceed the limit on popups, as news of a win or a loss does.
bool IsNews() {
    const auto sequence = ContentLoader::Current().Load<ScriptablePopupSequencer>("ui/sequences/MapIdle");
    return sequence && sequence->IsShowingNews();
}

void GoOn(Tour &tour, size_t most, bool (*isThere)(bool hasPopup)) {
    std::vector<std::string> names;
    // The popups that were looked at, and those that were answered. They stay listed while another popup covers them.
    std::vector<Ref<SceneObject>> open, answered;
    bool wasThere = false;
    tour.WaitUntil(
        [&]() -> Objection {
            // Looks only once a second, so that each popup is at rest, and a pause between two popups isn't taken for
            // the end.
            LetASecondPass(tour);
            SceneObject *popup = Sight::PopupOnTop();
            // The goal must be reached at two checks in a row, since another popup may be about to open.
            const bool isThereNow = isThere(popup != nullptr);
            if (std::exchange(wasThere, isThereNow) && isThereNow)
                return {};
            if (isThereNow)
                return "Something else may come";
            const auto isNewIn = [popup](std::vector<Ref<SceneObject>> &earlier) {
                std::erase_if(earlier, [](const auto &one) { return !one || !one->IsActiveInHierarchy(); });
                return std::ranges::find(earlier, popup, &Ref<SceneObject>::Get) == earlier.end();
            };
            if (popup && isNewIn(open)) {
                // Waits another second, since the popups of campaigns slide in slowly.
                LetASecondPass(tour);
                if (popup != Sight::PopupOnTop())
                    return "The popups keep changing";
                open.emplace_back(popup);
                LookAt(tour, *popup);
            }
            // Counts the popup if it has to be answered, unless it is a level's card, a prize or news.
            const std::optional<Vector2> way = popup ? WayOnFrom(*popup) : std::nullopt;
            if (way && !IsCardOpen() && !IsPrize(*popup) && !IsNews() && isNewIn(answered)) {
                answered.emplace_back(popup);
                names.push_back(NameOf(*popup));
            }
            if (names.size() > most)
                throw TourFailure("These popups have come by themselves: " + Join(", ", names));
            if (way)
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
      "may be covered, and no popup opens over one that nobody has answered",
      SwitchNothingOff},
     {"go on through at most NUMBER popups",
      "closes what comes by itself, and names it, until the map is at rest or a level's card is open; news doesn't "
      "count",
      [](Tour &tour, const TourArguments &with) { GoOn(tour, size_t(with.Number(0)), IsAtCardOrMap); }},
     {"go on to the first move through at most NUMBER popups", "the same from a level's card",
      [](Tour &tour, const TourArguments &with) {
          tour.Memory("by itself").Set("texts", List());
          GoOn(tour, size_t(with.Number(0)), IsAtFirstMove);
      }},
     {"go on to the next level through at most NUMBER popups", "the same from a won level, whose card doesn't count",
      [](Tour &tour, const TourArguments &with) { GoOn(tour, size_t(with.Number(0)), IsAtNextLevel); }}},
    {{"TEXT has come by itself", "in a popup that one of these steps has closed, since the last one to a first move",
      [](Tour &tour, const TourArguments &with) {
          const std::string texts = Json::Stringify(TextsSeen(tour));
          return Unless(Contains(texts, Json::Stringify(with.Text(0))), "There came " + texts);
      }}},
    PostOnlooker);

}

}
