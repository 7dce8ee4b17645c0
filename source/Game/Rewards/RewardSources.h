#pragma once

#include "Engine/Rewards/RewardSource.h"

namespace Tarrowby {

// A source for grants that have no other source.
class DefaultRewardSource : public Norvex::IRewardSource {
public:
    // The display name is the title of the popup that shows the rewards.
    explicit DefaultRewardSource(std::string id, std::string_view context = {},
                                 std::optional<std::string> displayName = {})
        : id(std::move(id)), displayName(std::move(displayName)), context(context) {}

    std::optional<std::string> Id() const override { return id; }
    std::optional<std::string> DisplayName() const override { return displayName; }
    std::string Context() const override { return context; }

    static void Describe(TypeDescription<DefaultRewardSource> type);

private:
    std::string id;
    std::optional<std::string> displayName;
    std::string context;
};

// The sources that everybody shares: `&RewardSources::Get().Inbox`.
struct RewardSources {
    static RewardSources &Get();

    DefaultRewardSource Purchase{"purchase"};
    DefaultRewardSource Reward{"reward"};
    DefaultRewardSource Inbox{"inbox"};
    DefaultRewardSource VideoAd{"videoAd"};
    DefaultRewardSource Clubs{"clubs"};
};

}
