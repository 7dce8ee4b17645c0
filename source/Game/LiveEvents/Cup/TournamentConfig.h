#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// The conditions for showing a screen about the player's rank in one league.
struct LeagueData {
    float Threshold = 0;
    bool LastEventOnly = false;
    bool ShowNormal = false;
    bool ShowFinal = false;

    void FromObject(const Value &value);
};

// The settings of one screen about the player's rank.
struct TournamentRankData {
    // By the league's rank: "0" to "5".
    Norvex::ConfigMap<Tarrowby::LeagueData> LeagueData;
    int32_t EncourageMaxDisplayCount = 0;

    void FromObject(const Value &value);
};
struct TournamentPromotion : TournamentRankData {};
struct TournamentDemotion : TournamentRankData {};
struct TournamentEncourage : TournamentRankData {};
struct TournamentIntro : TournamentRankData {};

class TournamentConfig final : public Norvex::AbstractConfigRoot {
public:
    bool Enabled = false;
    std::optional<TournamentPromotion> Promotion;
    std::optional<TournamentDemotion> Demotion;
    std::optional<TournamentEncourage> Encourage;
    std::optional<TournamentIntro> Intro;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<TournamentConfig> type);
};

}
