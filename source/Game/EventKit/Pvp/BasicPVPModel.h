#pragma once

#include "Game/EventKit/Pvp/BasePVPModel.h"
#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/EventKit/Pvp/PVPOfferData.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class BaseUser;
class FeatureServiceHelper;
class ILevelDataPayload;
class ILevelProgressionManager;
class Stats;

// The base of the game's competitions. The backend puts the player into a group, and ranks it by a score that it works
// out of the player's state. The model adds the ranking with all changes of place since the player last saw it, an
// offer that depends on his place, and milestones: won levels after which he is shown how he stands.
//
// Settings, besides those of BasePVPModel: "offers" (see PVPOfferData), "displayRankOnFeaturedBanner", "milestoneMode"
// ("always", "progress" or "rankup") and "milestoneFrequency" (3 for every third such level).
class BasicPVPModel : public BasePVPModel, public virtual IBasicPVPModel {
public:
    ~BasicPVPModel() override;

    static constexpr std::string_view OFFERS = "offers";
    static constexpr std::string_view DISPLAY_RANK_ON_FEATURED_BANNER = "displayRankOnFeaturedBanner";
    static constexpr std::string_view MILESTONE_FREQUENCY = "milestoneFrequency";
    static constexpr std::string_view MILESTONE_MODE = "milestoneMode";
    static constexpr std::string_view MILESTONE_MODE_ALWAYS = "always";
    static constexpr std::string_view MILESTONE_MODE_PROGRESS = "progress";
    static constexpr std::string_view MILESTONE_MODE_RANKUP = "rankup";

    // For developers: simulated players, and an offer that is shown whatever its conditions.
    struct TestSettings {
        bool ENABLE_TEST_PLAYERS = false;
        // How many test players fit into a group with one real player. Each further real player takes one of their
        // places.
        int32_t MAX_TEST_PLAYERS = 99;
        int32_t NUMBER_TEST_PLAYERS = 10;
        int32_t BASE_SCORE_TEST_PLAYERS = 0;
        int32_t SCORE_SPREAD_TEST_PLAYERS = 10;
        bool DebugTestOffers = false;
        int32_t DebugTestOfferIndex = 0;
    };
    static TestSettings &Testing();
    struct DebugWidgetInputNumberType {
        static constexpr std::string_view BASE_SCORE = "baseScore";
        static constexpr std::string_view SCORE_SPREAD = "scoreSpread";
        static constexpr std::string_view NUM_TEST_PLAYERS = "numTestPlayers";
    };

    void Initialize(const std::string &id, Norvex::IPVPController &pvpController,
                    Norvex::PVPModelManager &pvpModelManager) override;

    // Whether the feature's content is ready. Also true if there is no feature to wait for.
    bool FeatureServiceReady() const;
    // A standardized competition stops being active as soon as the player's state marks it as terminated.
    bool IsActive() const override;
    // Only a win on the newest level of the main map counts.
    bool CanMakeProgressOnLevelWin() const override;
    int32_t RoundsSinceStart() const override;

    // The competition's part of the player's state; null before the model is initialised. CreatePVPState decides its
    // class.
    BasePVPState *State() const { return state; }
    void ClearState() const;
    std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const override;

    // --- The ranking ---

    // Whether the servers have worked out the player's place and prize.
    bool HasFinalStanding() const;
    using IBasicPVPModel::AwaitsResult;
    bool AwaitsResult() const override;
    // Returns the list that was generated last. Generates it first if there is none, or if the final standing has come
    // since.
    const std::vector<ItemData> &GetLeaderboardList() override;
    // Creates the list from the current standing of the group. The player's row also has his former standing, from the
    // last refresh of his progress.
    void GenerateLeaderboardList();
    // The player's own row as it was generated last, or null.
    const ItemData *ShownLocalItem() const;
    uint32_t CalculateUserHash(std::string_view userId) const;
    static int32_t GetNumTestPlayers(int32_t groupUsers);
    bool DisplayRankOnFeaturedBanner() const override {
        return ConfigData<bool>(DISPLAY_RANK_ON_FEATURED_BANNER, true);
    }

    // --- Milestones ---

    bool DisplayActivationPopUp() const { return LocalPlayerProgress() == 0; }
    int32_t MilestoneFrequency() const { return ConfigData<int32_t>(MILESTONE_FREQUENCY, 1); }
    std::string MilestoneMode() const;
    virtual bool MilestoneHasProgressed() const { return HasProgressed(); }
    // Whether to show the player how he stands after this level. Call this once for each level, since it counts the
    // calls.
    bool MilestoneReached() const override;

    // --- The offer ---

    // May be null.
    virtual const PVPOfferData *CurrentOffer() const;
    int32_t CurrentOfferIndex() const { return currentOfferIndex; }
    void UpdateCurrentOffer();
    void IncrementNumPurchasedOffer() const;

    static void Describe(TypeDescription<BasicPVPModel> type);

protected:
    // Whether the player is told the result. False if he had no part in the competition, or too few points.
    virtual bool IsToldResult() const { return LocalPlayerProgress() >= RewardEligibleAmount(); }
    void InitializeServices() override;
    virtual void InitializeData();
    BaseUser &Player() const { return *user; }
    ILevelDataPayload &Level() const { return *levelDataPayload; }
    ILevelProgressionManager &Progression() const { return *levelProgressionManager; }

private:
    bool IsBaseActive() const;
    // Stores when the competition has become active for this player, unless that is stored already.
    void SetActivateTime();
    // Loads the templates of the model's components, such as its banner, as soon as the feature's content is on the
    // device.
    void LoadTemplates();
    ItemData MakeRow(const std::shared_ptr<const Norvex::IPVPUserDisplay> &display, int32_t progress);
    bool IsOffered(const PVPOfferData &offer, int32_t index, int32_t rank) const;
    bool HasRankedUp() const;

    const FeatureServiceHelper *featureServiceHelper = nullptr;
    BaseUser *user = nullptr;
    Stats *stats = nullptr;
    ILevelProgressionManager *levelProgressionManager = nullptr;
    ILevelDataPayload *levelDataPayload = nullptr;
    BasePVPState *state = nullptr;

    std::vector<ItemData> leaderboardList;
    bool isStandingFinal = false;
    std::vector<PVPOfferData> offerData;
    int32_t currentOfferIndex = -1;
    // The number of won levels since the app was started that count towards a milestone. "milestoneMode" decides which
    // do.
    mutable int32_t sessionMilestoneCount = 0;
    Norvex::BusHandlers featureHandlers;
};

}
