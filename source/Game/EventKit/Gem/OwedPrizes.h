#pragma once

#include "Game/Rewards/RewardSources.h"
#include "Game/Store/IPurchaseContext.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

// An event, or a part of it, as the source of a prize. Its id is its display name, unless it has another one.
class EventPrizeSource : public DefaultRewardSource, public IDataRewardSource {
public:
    using Details = std::map<std::string, std::string>;

    explicit EventPrizeSource(std::string id, Details details = {}, std::optional<std::string> displayName = {});

    // For analytics.
    Details Data() const override { return details; }

    static void Describe(TypeDescription<EventPrizeSource> type);

private:
    Details details;
};

struct OwedPrize {
    // Of the EventPrizeSource that will grant it.
    std::string sourceId;
    Norvex::RewardModels rewards;
};

// What events pay as they are closed. The servers have to agree to that, and until their answer comes the game may be
// killed, or the event's model be gone. So it is written into the player's state before they are asked. Use
// GemServiceWrapper::CloseAndPay, which sees to all of this.
struct OwedPrizes {
    static constexpr std::string_view STATE_KEY = "owedPrizes";

    // Whether it is on the disk: only then may the servers be asked.
    [[nodiscard]] static bool Note(const std::string &eventId, const std::vector<OwedPrize> &prizes);
    // They refuse: the event goes on.
    static void Forget(const std::string &eventId);
    // Once, whoever asks. Goods and record are saved together: where the disk takes neither, the next start pays.
    static void Pay(const std::string &eventId);
    // Those that owe something.
    static std::vector<std::string> Events();
};

}
