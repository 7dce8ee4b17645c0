/*
 * Lets a tour play the part of the phone's notification shade: it permits requests, delivers
 * notifications and checks the planned ones. The permission is kept in the tour's memory as well
 * as in the shade, and PrepareShade sets the shade from that memory.
 */
#include "Application/Tours/Tour.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "StandIns/Phone/NotificationShade.h"

namespace Tarrowby {

namespace {

using StandIns::NotificationShade;

void LetAsk(Tour &tour, const TourArguments &) {
    // The memory serves later calls of PrepareShade, the line below the shade in use now.
    tour.Memory("notifications").Set("asksOwner", true);
    NotificationShade::Current().asksOwner = true;
}

void Receive(Tour &, const TourArguments &with) {
    if (!NotificationShade::Receive(with.Text(0), "", {{"type", with.Text(1)}}))
        throw TourFailure("The phone's owner allows no notifications");
}

Objection WillRemind(Tour &, const TourArguments &with) {
    std::vector<std::string> pending;
    // Title and time are compared as one text, to the minute: "Gift" at 2025-03-04 09:00 needs
    // exactly these words, and seconds don't matter.
    for (const NotificationShade::Entry &entry : NotificationShade::Pending())
        pending.push_back(Format("\"{0}\" at {1}", entry.title, ToText(entry.due, "yyyy-MM-dd HH:mm")));
    const std::string wanted = Format("\"{0}\" at {1}", with.Text(0), with.Text(1));
    return Unless(std::ranges::count(pending, wanted) > 0, "It will show " + Join(", ", pending));
}

void PrepareShade(Tour &tour) {
    NotificationShade::Current().asksOwner = tour.Memory("notifications").Has("asksOwner");
}

const TourVocabulary
    notificationWords("Notifications",
                      {{"let the phone ask for notifications", "else every request is refused unasked", LetAsk},
                       {"receive the notification TITLE with link NUMBER",
                        "from a server; it is listed when the player returns", Receive}},
                      {{"the phone will show TITLE at DATE", "in UTC, such as 2025-03-04 09:00", WillRemind}},
                      PrepareShade);

}

}
