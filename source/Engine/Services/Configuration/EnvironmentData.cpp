/*
 * Describes the platform and environment assets to the type system, field by field, and raises a
 * clock tolerance that is too low. RaiseTolerance runs from both OnLoaded and OnSaving, so a
 * tolerance of 30'000 becomes 60'000, while the default of 3'600'000 stays.
 */
#include "Engine/Services/Configuration/EnvironmentData.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace Norvex {

// The numbers of Platform and StoreType don't correspond: android is 0 here but 1 in StoreType, so
// one can't be cast to the other.
DESCRIBED_ENUM(Config::Platform, "Norvex.Config.Platform", {"android", Config::Platform::android},
               {"ios", Config::Platform::ios}, {"web", Config::Platform::web}, {"desktop", Config::Platform::desktop})
DESCRIBED_ENUM(StoreType, "Norvex.StoreType", {"ios", StoreType::ios}, {"android", StoreType::android},
               {"amazon", StoreType::amazon}, {"facebook", StoreType::facebook}, {"windows", StoreType::windows},
               {"flexion", StoreType::flexion})

void PlatformData::Describe(TypeDescription<PlatformData> type) {
    type.Base<DataAsset>().Fields<&PlatformData::appId, &PlatformData::store, &PlatformData::platform>();
}
DESCRIBED_TYPE(PlatformData, "Norvex.PlatformData")

void EnvironmentData::RaiseTolerance() { serverTime.tolerance = std::max<int64_t>(serverTime.tolerance, 60'000); }

// The nested structs have their own descriptions, because that of the asset names only the fields
// that hold them.
void EnvironmentData::ServerObject::Describe(TypeDescription<ServerObject> type) {
    type.Fields<&ServerObject::server>();
}
void EnvironmentData::UrlObject::Describe(TypeDescription<UrlObject> type) { type.Fields<&UrlObject::url>(); }
void EnvironmentData::DependencyObject::Describe(TypeDescription<DependencyObject> type) {
    type.Fields<&DependencyObject::gsInterface, &DependencyObject::gsClass>();
}
void EnvironmentData::ToleranceObject::Describe(TypeDescription<ToleranceObject> type) {
    type.Fields<&ToleranceObject::tolerance>();
}
void EnvironmentData::DomainsObject::Describe(TypeDescription<DomainsObject> type) {
    type.Fields<&DomainsObject::former, &DomainsObject::current>();
}

void EnvironmentData::Describe(TypeDescription<EnvironmentData> type) {
    using Self = EnvironmentData;
    // A new setting has to be added to this list as well as to the class, or the description
    // doesn't contain it.
    type.Base<DataAsset>()
        .Fields<&Self::relevantPlatforms, &Self::version, &Self::gameId, &Self::package, &Self::cdnURL, &Self::reset,
                &Self::analytics, &Self::crm, &Self::http, &Self::chat, &Self::openGraph, &Self::di, &Self::serverTime,
                &Self::storeDomains>();
}
DESCRIBED_TYPE(EnvironmentData, "Norvex.EnvironmentData")

}
