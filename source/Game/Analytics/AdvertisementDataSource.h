#pragma once

#include "Engine/Analytics/AnalyticsDataSource.h"

namespace Tarrowby {

// Tells analytics the result of an advert, and its network.
class AdvertisementDataSource : public Norvex::AnalyticsDataSource {
public:
    AdvertisementDataSource();
    static void Describe(TypeDescription<AdvertisementDataSource> type);

protected:
    // The network of the advert that was loaded last.
    static std::string AdNetwork();
};

}
