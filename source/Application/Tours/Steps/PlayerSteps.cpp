#include "Application/Tours/Finger.h"
#include "Application/Tours/Tour.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Game/UI/BackButton.h"
#include "Game/UI/PopupConfigs.h"
#include "Hostside/Canvas/Selectable.h"
#include "StandIns/Backend/LiveEvents/Calendar.h"

#include <cstdio>

namespace Tarrowby {

namespace {

using StandIns::Calendar;

void SwitchNothingOff(Tour &tour, const TourArguments &) {
    if (tour.Starts() > 0)
        throw TourFailure("It comes before everything else");
    tour.Folder().ForgetOwnContent();
    tour.Memory("age").Set("isSecret", true);
    tour.Memory("account").Set("hasPlatform", true);
    tour.Memory("account").Set("mayRestore", true);
    tour.Memory("notifications").Set("asksOwner", true);

    const auto calendar = tour.Backend().Steer<Calendar>();
    calendar->Choose(std::nullopt);
    std::vector<std::string> names;
    for (const Calendar::Kind kind :
         {Calendar::Kind::UserEvent, Calendar::Kind::Quest, Calendar::Kind::Competition, Calendar::Kind::Leaderboard})
        for (const Calendar::Entry *entry : calendar->Entries(kind))
            names.push_back(entry->name);
    calendar->Choose(names);
}

bool IsAskedToPlay() {
    const Norvex::AbstractPopup *popup = Norvex::Services::Popup()->CurrentPopup();
    return popup && popup->Config()->type == CanvasViewType::PRE_LEVEL;
}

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

void GoOnThroughPopups(Tour &tour, const TourArguments &with) {
    std::vector<std::string> names;
    Ref<SceneObject> last;
    tour.WaitUntil(
        [&]() -> Objection {
            // Who looks less often sees each popup at rest, and takes no pause between two for the end.
            tour.Wait(TimeSpan::FromSeconds(1));
            SceneObject *popup = Sight::PopupOnTop();
            if (popup ? IsAskedToPlay() : Sight::FlowState() == "Wait for Input")
                return {};
            if (popup && last != popup)
                names.push_back(popup->Name());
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
    {{"play as a player does", "before everything else: nothing is switched off, and all events run", SwitchNothingOff},
     {"go on through at most NUMBER popups",
      "closes what comes by itself, and names it, until the map is at rest or the next level's card is open",
      GoOnThroughPopups}});

}

}
