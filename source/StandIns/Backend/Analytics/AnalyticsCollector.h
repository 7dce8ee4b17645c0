#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Stores the analytics that the game posts, gzipped or not: events, starts and ends of sessions, and purchases for
// money. What comes again is stored once: events are recognised by number, sessions by time, purchases by transaction
// id. Only the latest 10,000 events are kept. To read them from the database file:
//
//     SELECT id, data FROM analyticsEvents WHERE id = 'ROUND_END' ORDER BY rowid
class AnalyticsCollector : public Service {
public:
    explicit AnalyticsCollector(Frame &frame);

    // All events, the oldest first: {"user": "u1", "session": "1700000000", "number": 7, "id": "ROUND_END", "data":
    // {...}}
    std::vector<Dictionary> Events();
    // The starts and ends of sessions, the oldest first; for a start, "ended" is empty: {"user": "u1", "session":
    // "1700000000", "ended": "", "data": {...}}
    std::vector<Dictionary> Sessions();
    // The purchases, the oldest first, with all their fields as they came: {"transactionId": "t-1", "product": "coins",
    // "data": {...}}
    std::vector<Dictionary> Purchases();

private:
    Answer TakeBatch(const Request &request);
    Answer TakePurchase(const Request &request);
};

}
