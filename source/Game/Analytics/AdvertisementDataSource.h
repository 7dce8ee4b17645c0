#pragma once

#include "Engine/Analytics/AnalyticsDataSource.h"

namespace Tarrowby {

// The result of an advert, and its network.
class AdvertisementDataSource : public Norvex::AnalyticsDataSource {
public:
    AdvertisementDataSource();
    static void Describe(TypeDescription<AdvertisementDataSource> type);

protected:
    // Of the last advert that was loaded.
    static std::string AdNetwork();
};

}
