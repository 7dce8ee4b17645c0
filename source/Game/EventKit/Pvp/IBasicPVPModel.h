#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/LiveEvents/Pvp/PVPRecords.h"

#include <memory>
#include <string>
#include <vector>

namespace Tarrowby {

class BasePVPState;

// A competition that keeps something in the player's state, and ranks his group.
class IBasicPVPModel : public virtual Norvex::IEventModel {
public:
    // How somebody stands in the group, or stood.
    struct UserData final : Norvex::IPVPUser, Norvex::IFromObject {
        int32_t Progress() const override { return progress; }
        int32_t JoinPosition() const override { return 0; }
        int32_t Position() const override { return position; }
        void SetPosition(int32_t newPosition) override { position = newPosition; }
        const Norvex::IPVPUserDisplay *Display() const override { return display.get(); }
        // Empty for who isn't shown.
        std::string Name() const { return display ? display->Name() : ""; }
        void FromObject(const Value &) override {}

        std::shared_ptr<const Norvex::IPVPUserDisplay> display;
        // From 1; 0 before he is ranked.
        int32_t rank = 0;
        // From 0.
        int32_t position = 0;
        // The score.
        int32_t progress = 0;
        // The score from which on his place is paid.
        int32_t rewardEligibleAmount = 0;
        bool isLocalPlayer = false;
        bool isBot = false;
        // Always the same for this player in this competition. It chooses what he is given a face or a name by.
        uint32_t hash = 0;
        // By which his profile is found; empty where he has none.
        std::string playerId;
    };
    // A row of the ranking.
    struct ItemData {
        IBasicPVPModel *eventModel = nullptr;
        UserData curData;
        UserData prevData;
    };

    // Of its own kind, under its id. Never none.
    virtual std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const = 0;
    // Append who else grants rewards that are shown with its own: after its ranking, or in it.
    virtual void AddCustomRewardSourcesAfterLeaderboard(std::vector<Norvex::IRewardSource *> &) {}
    virtual void AddCustomRewardSourcesInLeaderboard(std::vector<Norvex::IRewardSource *> &) {}
    virtual bool DisplayRankOnFeaturedBanner() const { return true; }
    // Its time is over, and how it has ended for the player only the servers know: its badge waits for that.
    virtual bool AwaitsResult() const { return false; }
    static bool AwaitsResult(const Norvex::IEventModel &event) {
        const auto *competition = dynamic_cast<const IBasicPVPModel *>(&event);
        return competition && competition->AwaitsResult();
    }
    // The player's group, in the order in which it stood before.
    virtual const std::vector<ItemData> &GetLeaderboardList() = 0;

    // The player's own row, or none.
    const ItemData *LocalItem() {
        const std::vector<ItemData> &rows = GetLeaderboardList();
        const auto own = std::ranges::find_if(rows, [](const ItemData &row) { return row.curData.isLocalPlayer; });
        return own == rows.end() ? nullptr : &*own;
    }
};

}
