#pragma once

#include "Game/Inbox/InboxMessageModel.h"

// What accepting each kind of message does.
namespace Tarrowby {

// --- Rewards ---

class RewardInboxMessageModel : public AbstractInboxMessageModel {
public:
    // A field of the message that the reward takes over, and its name in the reward.
    struct MessageRewardDataMapping {
        std::string messageKey;
        std::string rewardKey;
        static void Describe(TypeDescription<MessageRewardDataMapping> type);
    };

    bool OnAccept(const Message &message, const Callback &callback) override;

    std::string Amount(const Message &message) const override;
    virtual Dictionary GetRewardData(const Message &message) const;
    // Nullopt if the message brings nothing.
    virtual std::optional<std::string> GetRewardKey(const Message &message) const = 0;
    virtual int32_t GetRewardQuantity(const Message &message) const;

    static void Describe(TypeDescription<RewardInboxMessageModel> type);

protected:
    void ApplyReward(const Message &message) const;

private:
    std::vector<MessageRewardDataMapping> messageToRewardDataMap;
};

class ConstantRewardKeyInboxMessageModel : public RewardInboxMessageModel {
public:
    std::optional<std::string> GetRewardKey(const Message &) const override { return rewardKey; }
    static void Describe(TypeDescription<ConstantRewardKeyInboxMessageModel> type);

private:
    std::string rewardKey;
};

// A life from a friend, or lives from the administrators. It waits in the inbox while the player needs none.
class LifeInboxMessageModel final : public ConstantRewardKeyInboxMessageModel {
public:
    bool OnAccept(const Message &message, const Callback &callback) override;
    int32_t GetRewardQuantity(const Message &message) const override;
    static void Describe(TypeDescription<LifeInboxMessageModel> type);
};

// Restores the player's progress in the rainbow run. GetRewardData adds the run's world type to the reward.
class RRProgressInboxMessageModel final : public ConstantRewardKeyInboxMessageModel {
public:
    Dictionary GetRewardData(const Message &message) const override;
    static void Describe(TypeDescription<RRProgressInboxMessageModel> type);
};

// For messages whose data contains the key of the reward.
class RewardKeyInboxMessageModel : public RewardInboxMessageModel {
public:
    std::optional<std::string> GetRewardKey(const Message &message) const override;
    static void Describe(TypeDescription<RewardKeyInboxMessageModel> type);

private:
    std::string messageKeyToRewardKey;
};

// The message names its reward. A table translates names that differ from the game's reward keys.
class MappedRewardKeyInboxMessageModel final : public RewardKeyInboxMessageModel {
public:
    struct RewardKeyMapping {
        std::string messageRewardKey;
        std::string rewardKey;
        static void Describe(TypeDescription<RewardKeyMapping> type);
    };

    std::optional<std::string> GetRewardKey(const Message &message) const override;
    static void Describe(TypeDescription<MappedRewardKeyInboxMessageModel> type);

protected:
    void OnLoaded() override;

private:
    std::vector<RewardKeyMapping> rewardKeyMap;
    std::map<std::string, std::string, std::less<>> rewardKeyDictionary;
};

// A gift from a team mate, in the inbox of the InboxV3Manager.
class RewardKeyInboxV3MessageModel final : public RewardKeyInboxMessageModel {
public:
    bool OnAccept(const Message &message, const Callback &callback) override;
    static void Describe(TypeDescription<RewardKeyInboxV3MessageModel> type);
};

// Brings several rewards: {"data": [{"name": "Coins", "amount": 50}, ...]}.
class BundleInboxMessageModel final : public AbstractInboxMessageModel {
public:
    bool OnAccept(const Message &message, const Callback &callback) override;
    static void Describe(TypeDescription<BundleInboxMessageModel> type);
};

// --- Lives between friends ---

// A request for a life. Accepting it sends one, which costs the player nothing.
class RequestLifeInboxMessageModel final : public AbstractInboxMessageModel {
public:
    bool OnAccept(const Message &message, const Callback &callback) override;
    static void Describe(TypeDescription<RequestLifeInboxMessageModel> type);
};
class RequestLifeInboxV3MessageModel final : public AbstractInboxMessageModel {
public:
    bool OnAccept(const Message &message, const Callback &callback) override;
    static void Describe(TypeDescription<RequestLifeInboxV3MessageModel> type);
};

// A life from a friend. It waits while the player needs none.
class SendLifeInboxV3MessageModel final : public AbstractInboxMessageModel {
public:
    bool OnAccept(const Message &message, const Callback &callback) override;
    static void Describe(TypeDescription<SendLifeInboxV3MessageModel> type);
};

// --- Events ---

// Opens the portals of the running events that have one. Until there is one to open, the message stays.
class GrantMMBPortalInboxMessageModel final : public AbstractInboxMessageModel {
public:
    Sprite *IconSprite() const override;
    bool OnAccept(const Message &message, const Callback &callback) override;
    static void Describe(TypeDescription<GrantMMBPortalInboxMessageModel> type);

private:
    // The icon during events with super rainbow cakes. At other times, the usual icon is shown.
    Ref<Sprite> superRainbowCakeSprite;
};

}
