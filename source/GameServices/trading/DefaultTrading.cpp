#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/di/Service.h"
#include "GameServices/trading/Trading.h"

namespace gs::trading {

class DefaultTrading final : public di::Service, public Trading {
public:
    explicit DefaultTrading(async::AsyncOpManager &manager) : manager(manager) {}

    void PutItem(std::string_view itemId, std::string_view itemTypeId, Success success, Failure failure) override {
        if (itemId.size() != 12)
            throw ArgumentError("Item id must be a randomly generated id with length 12.");
        Send("trading.putItem", {{"itemId", itemId}, {"itemTypeId", itemTypeId}}, success, failure);
    }
    void ClaimItem(std::string_view itemId, Success success, Failure failure) override {
        Send("trading.claimItem", {{"itemId", itemId}}, success, failure);
    }
    void ClaimPrize(Success success, Failure failure) override {
        Send("trading.claimPrize", Dictionary(), success, failure);
    }
    void CancelItem(std::string_view itemId, Success success, Failure failure) override {
        Send("trading.cancelItem", {{"itemId", itemId}}, success, failure);
    }
    void GetItems(const List &friendIds, Success success, Failure failure) override {
        Send("trading.getItems", {{"friends", friendIds}}, success, failure);
    }
    void GetPostCount(Success success, Failure failure) override {
        Send("trading.getPostCount", Dictionary(), success, failure);
    }

    int32_t PostCount() const override { return Number<int32_t>("postCount"); }
    int64_t LastClaimedPrizeDate() const override { return Number<int64_t>("lastClaimedPrizeDate"); }
    Dictionary FriendItems() const override { return DictionaryAt(told, "friendItems"); }
    Dictionary RandomItems() const override { return DictionaryAt(told, "randomItems"); }
    Dictionary MissedClaimsItems() const override { return DictionaryAt(told, "missedClaimsItems"); }
    int32_t ClaimableItems() const override { return Number<int32_t>("claimableItems"); }
    int64_t NextClaimableItemsReset() const override { return Number<int64_t>("nextClaimableItemsReset"); }
    int32_t MaxDailyClaims() const override { return Number<int32_t>("maxDailyClaims"); }
    int32_t MaxItemClaims() const override { return Number<int32_t>("maxItemClaims"); }

    static void Describe(TypeDescription<DefaultTrading> type) { type.Constructor<async::AsyncOpManager &>(); }

private:
    template <typename T>
    T Number(std::string_view key) const {
        return Lenient<T>(told, key).value_or(0);
    }

    void Send(std::string_view name, const Dictionary &params, const Success &success, const Failure &failure) {
        AsyncOpCallback callback;
        if (success || failure)
            callback = {this, [=, this](const Dictionary &response) { OnAnswer(response, success, failure); }};
        manager.AsyncOp(name, params, callback);
    }

    void OnAnswer(const Dictionary &response, const Success &success, const Failure &failure) const {
        const OptionalText message = async::FailureIn(response);
        const Dictionary result = DictionaryAt(response, "r");
        if (message || !Lenient<bool>(result, "success").value_or(false)) {
            if (failure)
                failure(message ? APIError(*message) : APIError(Lenient<int32_t>(result, "error").value_or(-1)));
            return;
        }
        for (const auto &[key, value] : response)
            told.Set(key, value);
        if (success)
            success(result);
    }

    async::AsyncOpManager &manager;
    // The latest values from the backend's successful answers, such as "friendItems".
    const Dictionary told;
};
DESCRIBED_TYPE(DefaultTrading, "gs.trading.DefaultTrading")

}
