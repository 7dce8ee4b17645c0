#pragma once

#include "StandIns/Backend/LiveEvents/Calendar.h"

namespace StandIns {

// Hands the calendar's quests out in the live configuration, with their level and their times filled in.
class CalendarQuests : public Service {
public:
    explicit CalendarQuests(Frame &frame);

private:
    // The entries with their current occurrences. The quests stay the same as long as these do.
    List Occurrences();
    void AddTo(const Dictionary &configuration);
    void Add(const Dictionary &quests, const Calendar::Entry &entry);
};

}
