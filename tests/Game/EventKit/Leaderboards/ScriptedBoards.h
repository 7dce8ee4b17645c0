/*
 * Answers leaderboard requests from public fields that a test may change at any time between
 * requests. Install puts a shared instance behind the SDK's service interface, so the test and the
 * game work on the same object. The reading requests that are in use go through Give, which wraps
 * a copy of the current fields in a future that is already settled when it is returned. AddScore
 * is the one request that changes state: it may raise the player's own score, and if it fails it
 * also makes later reads fail.
 */
#pragma once

#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "LeaderboardsSdk/LeaderboardsService.h"

namespace Tarrowby {

// A fake leaderboards service with one leaderboard, whose players a test sets.
class ScriptedBoards final : public Kelvane::LeaderboardsSdk::ILeaderboardsService {
    using Leaderboard = Kelvane::LeaderboardsSdk::Leaderboard;
    using LeaderboardEvent = Kelvane::LeaderboardsSdk::LeaderboardEvent;
    using LeaderboardEvents = Kelvane::LeaderboardsSdk::LeaderboardEvents;
    using RankLeaderboard = Kelvane::LeaderboardsSdk::RankLeaderboard;
    template <typename T = void>
    using FuturePtr = Kelvane::CommonSdk::FuturePtr<T>;

public:
    // The executor is kept by reference, so it must outlive this object.
    explicit ScriptedBoards(ScriptedGemServers::Executor &executor) : executor(executor) {}

    // Makes the game use these leaderboards.
    static void Install(const std::shared_ptr<ScriptedBoards> &boards) {
        using namespace Kelvane;
        // The SDK gets its services from an injector. This one creates nothing and hands out the
        // instance that the test holds.
        struct Injector : LeaderboardsSdk::LeaderboardsInjector {
            explicit Injector(std::shared_ptr<ScriptedBoards> boards)
                : LeaderboardsInjector(LeaderboardsSdk::LeaderboardsSettingsBuilder::Create().Build()),
                  boards(std::move(boards)) {}
            std::shared_ptr<LeaderboardsSdk::ILeaderboardsService> CreateService() override { return boards; }
            std::shared_ptr<ScriptedBoards> boards;
        };
        // Both callbacks hold the pointer by value, so the boards stay alive for as long as the
        // registration does, even if the test lets go of them.
        CommonSdk::ScopedService::InitService<ILeaderboardsService>([boards](const CommonSdk::ScopePtr &scope) {
            scope->GetInjector<CommonSdk::IServiceInjector<ILeaderboardsService>>(
                [boards] { return std::make_shared<Injector>(boards); });
        });
    }

    LeaderboardEvents events;
    std::vector<Kelvane::LeaderboardsSdk::LeaderboardEntry> entries;
    Kelvane::LeaderboardsSdk::LeaderboardEntry own;
    // If true, the leaderboard can't be read, but scores are still accepted.
    bool isUnreadable = false;
    // Whether a sent score counts, and whether the answer arrives. If either is false, the request fails, and the
    // leaderboard can't be read any more.
    bool takesScores = true;
    bool confirmsScores = true;

    FuturePtr<LeaderboardEvents> GetLeaderboardEvents(const std::string &) override { return Give(events); }
    FuturePtr<Leaderboard> GetPlayersLeaderboard(const LeaderboardEvent &, const Text &, uint32_t, uint32_t) override {
        // The offset, the limit and the group are ignored: the answer has all entries, however
        // many were asked for.
        return Give(Leaderboard{.Entries = entries, .Current = own});
    }
    // The score is added to the earlier one and doesn't replace it: 10 and then 5 make 15. With
    // `takesScores` true and `confirmsScores` false, the score has grown although the caller gets
    // an error, and because reading fails too, the caller can't find out which of the two
    // happened. Nothing here sets `isUnreadable` back, so a test that wants to read again must do
    // it.
    Kelvane::CommonSdk::FuturePtr<> AddScore(const LeaderboardEvent &,
                                             const Kelvane::LeaderboardsSdk::Score &score) override {
        if (takesScores) {
            own.Id = "me";
            own.Score += score.Value;
        }
        if (takesScores && confirmsScores)
            return Give(true);
        isUnreadable = true;
        const auto lost = executor.CreateSettableFuture<bool>();
        lost->SetException(std::make_exception_ptr(Error("No answer")));
        return lost;
    }

    // Requests that no test sends.
    FuturePtr<Kelvane::LeaderboardsSdk::EventsByLeaderboard> GetLeaderboardsEvents() override { return nullptr; }
    FuturePtr<RankLeaderboard> GetPlayersLeaderboardByRank(const LeaderboardEvent &, uint32_t, const Text &,
                                                           uint32_t) override {
        return nullptr;
    }
    FuturePtr<RankLeaderboard> GetPlayersLeaderboardForPlayer(const LeaderboardEvent &, const Text &,
                                                              uint32_t) override {
        return nullptr;
    }
    FuturePtr<Leaderboard> GetClubsLeaderboard(const LeaderboardEvent &, const Text &, uint32_t, uint32_t,
                                               const Text &) override {
        return nullptr;
    }
    FuturePtr<Kelvane::LeaderboardsSdk::Tops> GetTops(const std::string &) override { return nullptr; }
    FuturePtr<std::vector<Kelvane::LeaderboardsSdk::EventTop>> GetTopPlayers(const std::string &) override {
        return nullptr;
    }
    FuturePtr<std::vector<Kelvane::LeaderboardsSdk::EventTop>> GetTopClubs(const std::string &) override {
        return nullptr;
    }

private:
    // Only AddScore gives a bool, so the exception for bool lets scores be confirmed while events
    // and entries can't be read.
    template <typename T>
    FuturePtr<T> Give(T value) {
        const auto future = executor.CreateSettableFuture<T>();
        if (isUnreadable && !std::same_as<T, bool>)
            future->SetException(std::make_exception_ptr(Error("No answer")));
        else
            future->SetValue(std::move(value));
        return future;
    }
    ScriptedGemServers::Executor &executor;
};

}
