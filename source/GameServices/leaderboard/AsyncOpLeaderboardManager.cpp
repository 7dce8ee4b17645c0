/*
 * Sends each leaderboard call as an "ldrbd." operation and turns the error codes of failed ones
 * into LeaderboardErrors. The configurations of the boards are kept from the last getLeaderboards
 * answer or from SetLeaderboards. The two update methods depend on them, because calculateScore
 * finds a board's expression there and evaluates it on the device before the request is sent. The
 * throttle holds the state that decides whether the kept configurations still count as fresh.
 */
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/async/ConfigThrottle.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/di/Service.h"
#include "GameServices/expr/ClientScore.h"
#include "GameServices/expr/Parser.h"
#include "GameServices/leaderboard/LeaderboardManager.h"
#include "GameServices/log/Logger.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/system/SystemServices.h"

namespace gs::leaderboard {

// The messages, in the order of the codes.
static constexpr const char *LEADERBOARD_ERROR_MESSAGES[] = {
    "Invalid Leaderboard",
    "Leaderboard has not started yet",
    "Leaderboard has already finished",
    "Leaderboard has not reached reward time",
    "Reward has not been calculated",
    "Reward has already been acked",
    "Server score cannot be determined",
    "Client and server score differ by too much",
    "Leaderboard has not finished",
};

// The code is used directly as the index of its message, so the enum and the table must keep the
// same order and length. SCORE_MISMATCH, for example, is 7 and gets the eighth text. A code
// outside the enum would read past the table.
LeaderboardError::LeaderboardError(LeaderboardErrorCode code)
    : APIError(int32_t(code), LEADERBOARD_ERROR_MESSAGES[size_t(code)]) {}

async::APIErrorPtr LeaderboardError::create(int32_t code) {
    // The template arguments name the first and the last code. A code that is added after NOT_OVER
    // has to take its place here.
    return async::CreateError<LeaderboardError, LeaderboardErrorCode::INVALID_LEADERBOARD,
                              LeaderboardErrorCode::NOT_OVER>(code);
}

class AsyncOpLeaderboardManager final : public di::Service, public LeaderboardManager {
public:
    AsyncOpLeaderboardManager(backend::Backend &backend, configuration::Configuration &configuration,
                              async::AsyncOpManager &manager, system::SystemServices &sys,
                              state::StateManager &stateMgr, expr::Parser &parser)
        : configuration(configuration), manager(manager), scores{backend, stateMgr, sys, parser} {}
    void OnConstructed() override {
        // Only sets a mark for the throttle. No request is started here, and the kept
        // configurations stay usable for scores.
        configuration.OnChange.Add({this, [this](const auto &) { throttle.configChanged = true; }});
    }

    OptionalText UserId() const override { return scores.UserId(); }

    void getLeaderboards(Success success, Failure failure) override {
        const auto helper = Helper(success, failure);
        if (leaderboardConfigs && throttle.IsFresh(scores.time.EpochMilliseconds()))
            helper->CallSuccess({{"leaderboards", leaderboardConfigs}});
        helper->CallAsyncOp("ldrbd.getBoards", Dictionary(), Delegate(this, &AsyncOpLeaderboardManager::TakeConfigs));
    }
    void fetchTopUsers(std::string_view id, int32_t size, int32_t offset, Success success, Failure failure) override {
        Helper(success, failure)->CallAsyncOp("ldrbd.fetchTop", {{ONE, id}, {"size", size}, {"offset", offset}});
    }
    void fetchMultipleTopUsers(const List &boards, int32_t size, int32_t offset, Success success,
                               Failure failure) override {
        Helper(success, failure)
            ->CallAsyncOp("ldrbd.fetchTop", {{SEVERAL, boards}, {"size", size}, {"offset", offset}});
    }
    void fetchUsers(std::string_view id, const List &ids, Success success, Failure failure) override {
        Helper(success, failure)->CallAsyncOp("ldrbd.fetch", {{ONE, id}, {"ids", ids}});
    }
    void fetchMultipleUsers(const List &boards, const List &ids, Success success, Failure failure) override {
        Helper(success, failure)->CallAsyncOp("ldrbd.fetch", {{SEVERAL, boards}, {"ids", ids}});
    }
    void updateUser(std::string_view id, Success success, Failure failure) override {
        // The request is sent even if no score could be calculated; "score" is null then.
        Helper(success, failure)->CallAsyncOp("ldrbd.update", {{ONE, id}, {"score", calculateScore(id)}});
    }
    void updateUserLeaderboards(const List &boards, Success success, Failure failure) override {
        const auto helper = Helper(success, failure);
        // Maps each board to its score: for the boards "a" and "b", of which only "a" has an
        // expression that gives 120, the request has {"a": 120, "b": null}. A board that is listed
        // twice is calculated twice but has one entry.
        const Dictionary byBoard;
        for (const Value &id : boards)
            byBoard.Set(id.AsText(), calculateScore(id.AsText()));
        helper->CallAsyncOp("ldrbd.update", {{SEVERAL, boards}, {"scores", byBoard}});
    }
    void getReward(std::string_view id, Success success, Failure failure) override {
        Helper(success, failure)->CallAsyncOp("ldrbd.getReward", {{ONE, id}});
    }
    void ackReward(std::string_view id, Success success, Failure failure) override {
        Helper(success, failure)->CallAsyncOp("ldrbd.ackReward", {{ONE, id}});
    }

    // Replaces all kept configurations, which must be keyed by leaderboard id for calculateScore
    // to find them. The refresh time is not touched; SetLastConfigRefresh sets it separately.
    void SetLeaderboards(const Dictionary &configs) override { leaderboardConfigs = configs; }
    void SetLastConfigRefresh(int64_t time) override { throttle.lastConfigRefresh = time; }

    static void Describe(TypeDescription<AsyncOpLeaderboardManager> type) {
        type.Constructor<backend::Backend &, configuration::Configuration &, async::AsyncOpManager &,
                         system::SystemServices &, state::StateManager &, expr::Parser &>();
    }

private:
    // The calls for one board and for several share their operation names, such as "ldrbd.update".
    // They differ in which of these two keys the request has.
    static constexpr std::string_view ONE = "leaderboardId";
    static constexpr std::string_view SEVERAL = "leaderboardsIds";

    // Each call needs a helper of its own, since the helper carries that call's success and
    // failure callbacks.
    std::shared_ptr<async::AsyncOpHelper> Helper(const Success &success, const Failure &failure) const {
        return std::make_shared<async::AsyncOpHelper>(manager, success, failure, [](const async::AsyncOpError &error) {
            return LeaderboardError::create(error.Code);
        });
    }

    // Stores the configurations before the refresh is noted, so an exception while reading them
    // would leave the old refresh time in place. The answer is returned unchanged.
    Dictionary TakeConfigs(const Dictionary &answer) {
        leaderboardConfigs = answer["leaderboards"].AsDictionary();
        throttle.Refreshed(scores.time.EpochMilliseconds());
        return answer;
    }

    // Returns null if the leaderboard has no expression, or if the evaluation fails.
    Value calculateScore(std::string_view id) const {
        const OptionalText expression = Lenient<std::string>(DictionaryAt(leaderboardConfigs, id), "clientExpr");
        try {
            // The optional keeps a score of 0 apart from no score: 0 is returned as a number, and
            // a missing value falls through to the null at the end.
            if (const std::optional<int64_t> score = expression ? scores.Evaluate(*expression) : std::nullopt)
                return *score;
        } catch (const Error &) {
            // The error stops here, so one bad expression doesn't keep updateUserLeaderboards from
            // scoring the other boards.
            LoggerFactory::GetLogger<AsyncOpLeaderboardManager>().Error(
                "Error calculating clientScore for leaderboard {0}", id, std::current_exception());
        }
        return {};
    }

    configuration::Configuration &configuration;
    async::AsyncOpManager &manager;
    // Also supplies the player's id and the clock. The freshness check and the noted refresh take
    // their time from this same clock, so they can be compared.
    const expr::ClientScore scores;
    async::ConfigThrottle throttle;
    Dictionary leaderboardConfigs;
};
DESCRIBED_TYPE(AsyncOpLeaderboardManager, "gs.leaderboard.AsyncOpLeaderboardManager")

}
