#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// When a screen about the player's rank shows in one league.
struct LeagueData {
    float Threshold = 0;
    bool LastEventOnly = false;
    bool ShowNormal = false;
    bool ShowFinal = false;

    void FromObject(const Value &value);
};

// One such screen.
struct TournamentRankData {
    // By the name of the league.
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
