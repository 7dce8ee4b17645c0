#pragma once

#include "Engine/Services/Services.h"
#include "WendalSocialGraphSdk/IWendalSocialGraph.h"

// How the game reaches the social graph.
namespace Tarrowby {

using Kelvane::WendalSocialGraphSdk::InviteRecord;
using Kelvane::WendalSocialGraphSdk::SocialRecord;
using Kelvane::WendalSocialGraphSdk::SocialRecordPtr;

// None where the client could not be started.
using SocialGraphClient = Norvex::ServiceRef<Kelvane::WendalSocialGraphSdk::IWendalSocialGraph>;

// Never none.
inline SocialRecordPtr OwnSocialRecord() {
    const SocialGraphClient client;
    return client ? client->MySocialRecord() : std::make_shared<const SocialRecord>();
}

}
