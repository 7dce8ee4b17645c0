#pragma once

#include "InboxSdk/IInboxService.h"
#include "SocialFrameSdk/SocialInjector.h"

namespace Kelvane::InboxSdk {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.InboxSdk";
    static constexpr std::string_view Version = "2.1.1";
    static constexpr int64_t BuildTime = 1776786116680;
};

class InboxSettings : public SocialFrameSdk::SocialSettings {
public:
    InboxSettings() : SocialSettings("inbox", "v1") {}

    // The time-out of each request. Less than a millisecond means the default of 30 seconds.
    TimeSpan Timeout() const;
    void SetTimeout(TimeSpan value) { timeout = value; }
    void SetEndpoint(const Uri &uri) { SetServiceEndpoint(uri); }

private:
    TimeSpan timeout;
};
using InboxSettingsBuilder = SocialFrameSdk::SocialSettingsBuilder<InboxSettings>;

class InboxInjector : public SocialFrameSdk::SocialInjector<IInboxService, InboxSettings> {
public:
    using SocialInjector::SocialInjector;

protected:
    std::shared_ptr<IInboxService> CreateService() override;
};

// The client of the inbox service. It keeps nothing, and logs nothing.
class InboxService final : public IInboxService,
                           public SocialFrameSdk::SocialClient,
                           public SocialFrameSdk::EntryPoints<InboxInjector> {
public:
    // `currentPlayerId` is called for every request, and throws if there is no player.
    InboxService(SocialFrameSdk::ClientParts parts, TimeSpan timeout, std::function<std::string()> currentPlayerId);

    using IInboxService::Create, IInboxService::Update, IInboxService::Delete;
    FuturePtr<std::vector<MessagePtr>> GetAll() override;
    FuturePtr<MessagePtr> Get(const std::string &messageId) override;
    FuturePtr<MessagePtr> Create(const std::string &recipientPlayerId, const CreateMessagePayload &payload) override;
    FuturePtr<std::string> Update(const std::string &messageId, const UpdateMessageAttributes &attributes) override;
    FuturePtr<std::string> Delete(const std::string &messageId) override;
    FuturePtr<std::vector<std::string>> Delete(const std::vector<std::string> &messagesIds) override;

private:
    Uri InboxOf(const std::string &playerId, const OptionalText &lastStep = {}) const;
    Uri OwnInbox(const OptionalText &lastStep = {}) const { return InboxOf(currentPlayerId(), lastStep); }
    // Sends the request of the builder that makeBuilder returns. `map` makes the result from the body of a successful
    // answer.
    template <typename Res, typename MakeBuilder, typename Map>
    auto Exchange(MakeBuilder makeBuilder, Map map);

    const int32_t timeoutMilliseconds;
    const std::function<std::string()> currentPlayerId;
};

}
