/*
 * Keeps a list of marks in the player's state, one for each prize granted, and pays a prize only
 * if its mark is absent. Granting pays first, then adds the mark, and writes the state last, so
 * that prize and mark are saved together.
 */
#include "Game/EventKit/Gem/GrantedPrizes.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Services.h"
#include "Engine/State/ClientStore.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"

#include <algorithm>

namespace Tarrowby {

// Event "e1" and prize "p2" give "e1/p2".
static std::string MarkOf(std::string_view eventId, std::string_view prizeId) {
    return std::string(eventId) + '/' + std::string(prizeId);
}

// The marks of the prizes that were granted, newest last.
static List GrantedMarks() {
    return Lenient<List>(Norvex::Services::Client()->State(), GrantedPrizes::STATE_KEY).value_or(List());
}

static void SaveMarks(const List &marks) { Norvex::Services::Client()->State().Set(GrantedPrizes::STATE_KEY, marks); }

bool GrantedPrizes::Has(std::string_view eventId, std::string_view prizeId) {
    return std::ranges::count(GrantedMarks(), Value(MarkOf(eventId, prizeId))) > 0;
}

bool GrantedPrizes::Grant(std::string_view eventId, std::string_view prizeId, const Action &grant) {
    if (!Has(eventId, prizeId)) {
        Norvex::PaidOnce::Pay(Norvex::PaidOnce::PRIZE, MarkOf(eventId, prizeId), grant);
        const List marks = GrantedMarks();
        marks.Add(MarkOf(eventId, prizeId));
        // The oldest marks are at the front, so they go first: with 101 marks, one is dropped.
        while (marks.Count() > LIMIT)
            marks.RemoveAt(0);
        SaveMarks(marks);
    }
    // Also reached when the prize was granted before, which is how a failed save is tried again
    // without paying twice.
    return Norvex::WritePlayerState();
}

void GrantedPrizes::Forget(std::string_view eventId) {
    // The prefix includes the slash, so forgetting "e1" leaves the marks of "e10" alone.
    const std::string ofEvent = MarkOf(eventId, "");
    const List marks = GrantedMarks(), kept;
    for (const Value &mark : marks)
        if (!mark.IsText() || !mark.AsText().starts_with(ofEvent))
            kept.Add(mark);
    if (kept.Count() == marks.Count())
        return;
    SaveMarks(kept);
    Norvex::WritePlayerState();
}

}
