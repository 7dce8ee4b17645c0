#pragma once

#include "Game/Rewards/RewardSources.h"
#include "Game/Store/IPurchaseContext.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

// An event, or a part of it, as the source of a prize. Its display name is its id, unless another one is given.
class EventPrizeSource : public DefaultRewardSource, public IDataRewardSource {
public:
    using Details = std::map<std::string, std::string>;

    explicit EventPrizeSource(std::string id, Details details = {}, std::optional<std::string> displayName = {});

    // The details for analytics.
    Details Data() const override { return details; }

    static void Describe(TypeDescription<EventPrizeSource> type);

private:
    Details details;
};

struct OwedPrize {
    // The id of the EventPrizeSource that will grant the prize.
    std::string sourceId;
    Norvex::RewardModels rewards;
};

// The prizes that events pay as they are closed. They are saved in the player's state before the servers are asked to
// close the event: until the answer comes, the game may be killed, or the event's model removed. Use
// GemServiceWrapper::CloseAndPay, which sees to all of this.
struct OwedPrizes {
    static constexpr std::string_view STATE_KEY = "owedPrizes";

    // Notes the prizes. Returns whether the note is on the disk: only then may the servers be asked to close the event.
    [[nodiscard]] static bool Note(const std::string &eventId, const std::vector<OwedPrize> &prizes);
    // Deletes the event's prizes without paying them. Needed when the servers haven't closed the event: it goes on, and
    // pays later.
    static void Forget(const std::string &eventId);
    // Pays the event's prizes, but only once. The rewards and the deletion of the note are saved together; if that
    // fails, the next start of the game pays.
    static void Pay(const std::string &eventId);
    // The ids of the events that still owe prizes.
    static std::vector<std::string> Events();
};

}
