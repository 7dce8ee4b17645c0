#include "Engine/Services/Configuration/EnvironmentData.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace Norvex {

DESCRIBED_ENUM(Config::Platform, "Norvex.Config.Platform", {"android", Config::Platform::android},
               {"ios", Config::Platform::ios}, {"web", Config::Platform::web}, {"desktop", Config::Platform::desktop})
DESCRIBED_ENUM(StoreType, "Norvex.StoreType", {"ios", StoreType::ios}, {"android", StoreType::android},
               {"amazon", StoreType::amazon}, {"facebook", StoreType::facebook}, {"windows", StoreType::windows},
               {"flexion", StoreType::flexion})

void PlatformData::Describe(TypeDescription<PlatformData> type) {
    type.Base<DataAsset>()
        .Field<&PlatformData::appId>("appId")
        .Field<&PlatformData::store>("store")
        .Field<&PlatformData::platform>("platform");
}
DESCRIBED_TYPE(PlatformData, "Norvex.PlatformData")

void EnvironmentData::RaiseTolerance() { serverTime.tolerance = std::max<int64_t>(serverTime.tolerance, 60'000); }

void EnvironmentData::ServerObject::Describe(TypeDescription<ServerObject> type) {
    type.Field<&ServerObject::server>("server");
}
void EnvironmentData::UrlObject::Describe(TypeDescription<UrlObject> type) { type.Field<&UrlObject::url>("url"); }
void EnvironmentData::DependencyObject::Describe(TypeDescription<DependencyObject> type) {
    type.Field<&DependencyObject::gsInterface>("gsInterface").Field<&DependencyObject::gsClass>("gsClass");
}
void EnvironmentData::ToleranceObject::Describe(TypeDescription<ToleranceObject> type) {
    type.Field<&ToleranceObject::tolerance>("tolerance");
}
void EnvironmentData::DomainsObject::Describe(TypeDescription<DomainsObject> type) {
    type.Field<&DomainsObject::former>("former").Field<&DomainsObject::current>("current");
}

void EnvironmentData::Describe(TypeDescription<EnvironmentData> type) {
    type.Base<DataAsset>()
        .Field<&EnvironmentData::relevantPlatforms>("relevantPlatforms")
        .Field<&EnvironmentData::version>("version")
        .Field<&EnvironmentData::gameId>("gameId")
        .Field<&EnvironmentData::package>("package")
        .Field<&EnvironmentData::cdnURL>("cdnURL")
        .Field<&EnvironmentData::reset>("reset")
        .Field<&EnvironmentData::analytics>("analytics")
        .Field<&EnvironmentData::crm>("crm")
        .Field<&EnvironmentData::http>("http")
        .Field<&EnvironmentData::chat>("chat")
        .Field<&EnvironmentData::openGraph>("openGraph")
        .Field<&EnvironmentData::di>("di")
        .Field<&EnvironmentData::serverTime>("serverTime")
        .Field<&EnvironmentData::storeDomains>("storeDomains");
}
DESCRIBED_TYPE(EnvironmentData, "Norvex.EnvironmentData")

}
