/*
 * Provides analytics with the outcome of an advert request, the creative that was loaded last and
 * its network. The constructor registers a callback for each value, so the advert service is asked
 * when a value is needed and not when the source is created.
 */
#include "Game/Analytics/AdvertisementDataSource.h"

#include "Game/Adverts/IVideoAdService.h"

#include "Engine/Analytics/AdEvents.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

AdvertisementDataSource::AdvertisementDataSource() {
    Provide({"response"}, [](const AdResponseEvent &event) { return event.Success ? "y" : "n"; });
    Provide({"item_type"}, [] {
        const ServiceRef<IVideoAdService> adverts;
        // A missing advert service and an empty creative are treated alike, and both give
        // "sdk_request".
        const std::string creative = adverts ? adverts->LastLoadedAdCreative() : "";
        return creative.empty() ? "sdk_request" : creative;
    });
    Provide({"ad_network"}, [] { return AdNetwork(); });
}

std::string AdvertisementDataSource::AdNetwork() {
    const ServiceRef<IVideoAdService> adverts;
    const std::string network = adverts ? adverts->LastLoadedAdNetwork() : "";
    return network.empty() ? "IronSource" : network;
}

void AdvertisementDataSource::Describe(TypeDescription<AdvertisementDataSource> type) {
    type.Base<AnalyticsDataSource>();
}
DESCRIBED_TYPE(AdvertisementDataSource, "Tarrowby.AdvertisementDataSource")

}
