/*
 * Fetches a reward from the backend by its id, as an async operation whose result goes to the
 * caller's callbacks through a helper.
 */
#include "Foundation/Describe.h"
#include "GameServices/reward/RewardManager.h"

namespace gs::reward {

class AsyncOpRewardManager final : public RewardManager {
public:
    explicit AsyncOpRewardManager(async::AsyncOpManager &manager) : manager(manager) {}

    void getReward(std::string_view rewardId, async::Success success, async::Failure failure) override {
        // Only the code of the error is carried over, so callers receive a RewardError without the
        // other details of the AsyncOpError.
        const auto mapError = [](const async::AsyncOpError &error) {
            return std::make_shared<RewardError>(error.Code);
        };
        std::make_shared<async::AsyncOpHelper>(manager, success, failure, mapError)
            ->CallAsyncOp("reward.getReward", {{"rewardId", rewardId}});
    }

    static void Describe(TypeDescription<AsyncOpRewardManager> type) { type.Constructor<async::AsyncOpManager &>(); }

private:
    async::AsyncOpManager &manager;
};
DESCRIBED_TYPE(AsyncOpRewardManager, "gs.reward.AsyncOpRewardManager")

}
