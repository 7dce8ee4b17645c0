/*
 * Merges client, server and screen values into the dictionary that event reports carry.
 */
#include "GameServices/crm/v3/CustomerRelationshipSession.h"

#include "Foundation/Format.h"

namespace gs::crm::v3 {

void CustomerRelationshipSession::SetProtocol(int32_t major, int32_t minor, int32_t patch) {
    protocol = Format("{0}.{1}.{2}", major, minor, patch);
}

Dictionary CustomerRelationshipSession::GenerateSessionData() const {
    Dictionary identifiers = clientInformation.GetMap();
    // The order decides clashes: a server value replaces a client value of the same name, and the
    // fixed keys below replace both.
    for (const auto &[name, value] : serverInformation.GetMap())
        identifiers.Set(name, value);
    identifiers.Set("sOrientations", int32_t(supportedOrientations));
    identifiers.Set("protocol", protocol);
    identifiers.Set("width", screenWidth);
    identifiers.Set("height", screenHeight);
    return {{"identifiers", identifiers}};
}

}
