#pragma once

#include "Engine/Services/Services.h"
#include "WendalSocialGraphSdk/IWendalSocialGraph.h"

// How the game reaches the social graph.
namespace Tarrowby {

using Kelvane::WendalSocialGraphSdk::InviteRecord;
using Kelvane::WendalSocialGraphSdk::SocialRecord;
using Kelvane::WendalSocialGraphSdk::SocialRecordPtr;

// Null if the client could not be started.
using SocialGraphClient = Norvex::ServiceRef<Kelvane::WendalSocialGraphSdk::IWendalSocialGraph>;

// Never null.
inline SocialRecordPtr OwnSocialRecord() {
    const SocialGraphClient client;
    return client ? client->MySocialRecord() : std::make_shared<const SocialRecord>();
}

}
