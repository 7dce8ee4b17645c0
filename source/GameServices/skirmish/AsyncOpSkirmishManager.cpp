/*
 * Implements the skirmish calls as named asynchronous operations. Each call makes a helper of its
 * own, which gets the caller's two callbacks, and passes its arguments on as a dictionary; nothing
 * is kept between calls.
 */
#include "Foundation/Describe.h"
#include "GameServices/skirmish/SkirmishManager.h"

namespace gs::skirmish {

class AsyncOpSkirmishManager final : public SkirmishManager {
public:
    explicit AsyncOpSkirmishManager(async::AsyncOpManager &manager) : manager(manager) {}

    void setScore(std::string_view challengeId, int32_t score, std::string_view scoreType, async::Success success,
                  async::Failure failure) override {
        // The operation's name and the keys of the dictionary are plain strings that the compiler
        // can't check against their receiver.
        Helper(success, failure)
            ->CallAsyncOp("skirmish.setScore",
                          {{"challengeId", challengeId}, {"score", score}, {"scoreType", scoreType}});
    }
    void getChallenger(std::string_view challengeId, std::string_view scoreType, float competitiveness,
                       async::Success success, async::Failure failure) override {
        Helper(success, failure)
            ->CallAsyncOp(
                "skirmish.getChallenger",
                {{"challengeId", challengeId}, {"scoreType", scoreType}, {"competitiveness", competitiveness}});
    }

    static void Describe(TypeDescription<AsyncOpSkirmishManager> type) { type.Constructor<async::AsyncOpManager &>(); }

private:
    std::shared_ptr<async::AsyncOpHelper> Helper(const async::Success &success, const async::Failure &failure) const {
        // The last argument turns an operation's error into a SkirmishError with the same code, so
        // that code 1, for example, can be compared with NO_CHALLENGER.
        return std::make_shared<async::AsyncOpHelper>(manager, success, failure, [](const async::AsyncOpError &error) {
            return std::make_shared<SkirmishError>(error.Code);
        });
    }

    async::AsyncOpManager &manager;
};
DESCRIBED_TYPE(AsyncOpSkirmishManager, "gs.skirmish.AsyncOpSkirmishManager")

}
