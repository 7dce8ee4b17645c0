#pragma once

#include "StandIns/Backend/LiveEvents/Calendar.h"

namespace StandIns {

// Hands the calendar's quests out in the live configuration, with their level and their times filled in.
class CalendarQuests : public Service {
public:
    explicit CalendarQuests(Frame &frame);

private:
    // All that the quests depend on: the calendar's entries and their current occurrences. While this list stays the
    // same, so do the quests.
    List Occurrences();
    void AddTo(const Dictionary &configuration);
    void Add(const Dictionary &quests, const Calendar::Entry &entry);
};

}
