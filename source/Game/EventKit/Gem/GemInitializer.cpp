/*
 * Connects the live-event client to the game. Setup configures the client and registers callbacks
 * for rewards, player context and conflicting event copies. When a reward is claimed, the applier
 * finds the event's model, notes the origin on its reward source, then pays through the reward
 * service under a record kept by GrantedPrizes.
 */
#include "Game/EventKit/Gem/GemInitializer.h"

#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/GrantedPrizes.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/Extensions.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "GemSdk/HostsideGemService.h"
#include "Hostside/Web/LongestAnswer.h"

namespace Tarrowby {

using namespace Norvex;
using Kelvane::GemSdk::GemUserEventPtr;

void GemInitializer::Initialize() {
    using namespace Kelvane::GemSdk;
    // Must come first, since the service fetched below is the one configured here.
    HostsideGemService::Init(GemSettingsBuilder::Create()
                                 .QueueSendLatency(TimeSpan::FromMilliseconds(100))
                                 .Timeout(LongestAnswer)
                                 .OfflineEventStorageTimeoutDays(14)
                                 .Build());
    const std::shared_ptr<IGemService> service = HostsideGemService::Service();
    service->AddRewardApplier(&GemInitializer::DefaultRewardApplier);
    // Looks the manager up at each call, so the context isn't fixed at setup.
    service->AddContextProvider([] { return ServiceRef<StateSegmentationManager>()->GemContext(); });
    service->OfflineModeConflictResolver(std::make_shared<GemOfflineConflictResolver>());
}

void GemInitializer::DefaultRewardApplier(const std::string &itemId, int32_t value, const GemUserEventPtr &evt,
                                          const std::string &rewardId) {
    // The id of a model is the uuid of its user event.
    IEventModel *const model = ServiceRef<IEventModelManager>()->GetEventById(evt->Uuid);
    IRewardSource *const source = model ? model->RewardSource() : nullptr;
    // If this function throws, the reward stays unclaimed, and the error is logged.
    if (!source)
        throw Error(Format("Unable to find GEM model for GemUserEvent {0} {1}", evt->Id, evt->ToString()));
    // A reference, so the origin is written into the source itself before Apply receives it.
    IRewardSource::OptSourceData &noted = source->SourceData();
    noted.Reset(false);
    noted.context = std::string(Type::OfObject(*model).Name());
    // The item isn't an input, so all items of one reward get the same seed inputs.
    const int32_t seed = Extensions::RewardSeed(evt->Uuid, ServiceRef<User>()->SocialId().value_or(""), {rewardId});
    // Captures locals by reference, so it must run before this function returns.
    const auto grant = [&] { ServiceRef<IRewardService>()->Apply({itemId, value}, source, seed); };
    // Item "coins" of reward "r1" is recorded as "r1/coins" under the event's uuid.
    // GemServiceWrapper::Reset forgets the event's records.
    if (!GrantedPrizes::Grant(evt->Uuid, rewardId + '/' + itemId, grant))
        throw FileError(Format("The player's state could not be written with {0} of {1}", itemId, rewardId));
}

}
