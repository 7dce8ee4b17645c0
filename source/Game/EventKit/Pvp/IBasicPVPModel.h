#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/LiveEvents/Pvp/PVPRecords.h"

#include <memory>
#include <string>
#include <vector>

namespace Tarrowby {

class BasePVPState;

// A competition between the players of one group. It stores its state in the local player's state.
class IBasicPVPModel : public virtual Norvex::IEventModel {
public:
    // The current or a former standing of one player in the group.
    struct UserData final : Norvex::IPVPUser, Norvex::IFromObject {
        int32_t Progress() const override { return progress; }
        int32_t JoinPosition() const override { return 0; }
        int32_t Position() const override { return position; }
        void SetPosition(int32_t newPosition) override { position = newPosition; }
        const Norvex::IPVPUserDisplay *Display() const override { return display.get(); }
        std::string Name() const { return display ? display->Name() : ""; }
        void FromObject(const Value &) override {}

        std::shared_ptr<const Norvex::IPVPUserDisplay> display;
        // Counted from 1; 0 before the player is ranked.
        int32_t rank = 0;
        // The same place as rank, but counted from 0.
        int32_t position = 0;
        // The score.
        int32_t progress = 0;
        // The least score with which the player gets a prize for his place.
        int32_t rewardEligibleAmount = 0;
        bool isLocalPlayer = false;
        bool isBot = false;
        // The same number each time for this player in this competition. It chooses the face or the name that he is
        // given.
        uint32_t hash = 0;
        // The id by which the player's profile is found; empty if he has none.
        std::string playerId;
    };
    // A row of the ranking.
    struct ItemData {
        IBasicPVPModel *eventModel = nullptr;
        UserData curData;
        UserData prevData;
    };

    // Creates the competition's state, which is stored in `pvp` under the competition's id. Never null.
    virtual std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const = 0;
    // These functions add reward sources to the competition's own. Their rewards are shown after the ranking, or in it.
    virtual void AddCustomRewardSourcesAfterLeaderboard(std::vector<Norvex::IRewardSource *> &) {}
    virtual void AddCustomRewardSourcesInLeaderboard(std::vector<Norvex::IRewardSource *> &) {}
    virtual bool DisplayRankOnFeaturedBanner() const { return true; }
    // Whether the time is over, but the servers haven't told the player's result yet. The badge waits for that.
    virtual bool AwaitsResult() const { return false; }
    static bool AwaitsResult(const Norvex::IEventModel &event) {
        const auto *competition = dynamic_cast<const IBasicPVPModel *>(&event);
        return competition && competition->AwaitsResult();
    }
    // The rows of the player's group, ordered by prevData: by the standings before the latest moves.
    virtual const std::vector<ItemData> &GetLeaderboardList() = 0;

    // The player's own row, or null.
    const ItemData *LocalItem() {
        const std::vector<ItemData> &rows = GetLeaderboardList();
        const auto own = std::ranges::find_if(rows, [](const ItemData &row) { return row.curData.isLocalPlayer; });
        return own == rows.end() ? nullptr : &*own;
    }
};

}
