#pragma once

#include "Engine/Analytics/AnalyticsDataSource.h"

namespace Tarrowby {

// What became of an advert, and whose it was.
class AdvertisementDataSource : public Norvex::AnalyticsDataSource {
public:
    AdvertisementDataSource();
    static void Describe(TypeDescription<AdvertisementDataSource> type);

protected:
    // Of the last advert that was loaded.
    static std::string AdNetwork();
};

}
