#pragma once

#include "Game/Leagues/LeaguesServiceWrapper.h"
#include "Game/UI/Utilities/ServiceWidgets.h"

#include "Engine/Services/Services.h"
#include "Hostside/Canvas/TextField.h"

// Each action sends one request to the leagues' service, and keeps the answer until the next one succeeds.
//
// The game itself uses only GetSeasonLeaguesAction and UpdateScoreLeaguesAction. The others are for test screens.
namespace Tarrowby {

class LeaguesAction : public ServiceActionUIWidget {
public:
    static void Describe(TypeDescription<LeaguesAction> type);

protected:
    static Norvex::ServiceRef<Tarrowby::LeaguesServiceWrapper> LeaguesServiceWrapper() { return {}; }

    // Shows in the status how the request went, and calls `keep` with its result.
    template <typename T, typename F>
    Request Watch(const Kelvane::CommonSdk::FuturePtr<T> &request, std::string_view success, std::string_view failure,
                  F keep);
    virtual void OnRequestFailed() {}
};

class GetCurrentTierLeaguesAction final : public LeaguesAction {
public:
    const std::optional<Kelvane::LeaguesSdk::TierAttributes> &TierAttributes() const { return tierAttributes; }

    static void Describe(TypeDescription<GetCurrentTierLeaguesAction> type);

protected:
    Request Run() override;

private:
    std::optional<Kelvane::LeaguesSdk::TierAttributes> tierAttributes;
};

class GetPrevSeasonLeaguesAction final : public LeaguesAction {
public:
    const std::optional<Kelvane::LeaguesSdk::SeasonAttributes> &SeasonAttributes() const { return seasonAttributes; }

    static void Describe(TypeDescription<GetPrevSeasonLeaguesAction> type);

protected:
    // Fails at once if there is no past season.
    Request Run() override;

private:
    std::optional<Kelvane::LeaguesSdk::SeasonAttributes> seasonAttributes;
};

// Fetches the running season, or else the past one.
class GetSeasonLeaguesAction final : public LeaguesAction {
public:
    const std::optional<Kelvane::LeaguesSdk::SeasonAttributes> &SeasonAttributes() const { return seasonAttributes; }

    static void Describe(TypeDescription<GetSeasonLeaguesAction> type);

protected:
    Request Run() override;

private:
    std::optional<Kelvane::LeaguesSdk::SeasonAttributes> seasonAttributes;
};

class SetUserDataLeaguesAction final : public LeaguesAction {
public:
    // The data to send. While it is empty, nothing is sent.
    Dictionary dataBlob = nullptr;

    static void Describe(TypeDescription<SetUserDataLeaguesAction> type);

protected:
    Request Run() override;
};

// Adds a score to that of the player. The score to add is cleared after the request, even if it fails.
class UpdateScoreLeaguesAction final : public LeaguesAction {
public:
    int32_t Score() const { return score; }
    void SetScore(int32_t points) { score = points; }
    // Unset before the first answer.
    const std::optional<Kelvane::LeaguesSdk::LeagueGroup> &LeagueGroup() const { return leagueGroup; }

    static void Describe(TypeDescription<UpdateScoreLeaguesAction> type);

protected:
    Request Run() override;
    void OnRequestFailed() override { ClearScore(); }

private:
    void ReadInput();
    void ClearScore();
    void OnAnswer(const Kelvane::LeaguesSdk::LeagueGroup &group);

    // All may be null. A number in inputField replaces the score.
    Ref<TextField> inputField;
    Ref<Label> teamId;
    Ref<Label> tier;
    Ref<Label> seasonId;
    Ref<Label> groupId;

    int32_t score = 0;
    std::optional<Kelvane::LeaguesSdk::LeagueGroup> leagueGroup;
};

}
