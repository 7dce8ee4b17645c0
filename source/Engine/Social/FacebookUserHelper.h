#pragma once

#include "Engine/Social/IFacebookProfileService.h"

#include <map>

namespace Norvex {

// Looks up any users of the social network, and remembers them until the program ends. If `fields` is empty,
// DEFAULT_FIELDS are requested.
class FacebookUserHelper {
public:
    using UsersById = std::map<std::string, FacebookUserPtr>;

    static constexpr std::string_view OBJECT_REQUEST_FORMAT = "/{0}?fields={1}";
    static constexpr std::string_view BATCH_REQUEST_FORMAT = "/me?batch={0}&include_headers=false";
    static constexpr std::string_view DEFAULT_FIELDS = "id, first_name, name, picture";
    static constexpr std::string_view METHOD = "method", GET = "GET", RELATIVE_URL = "relative_url";
    static constexpr std::string_view CODE = "code", BODY = "body";
    static constexpr int64_t HTTP_CODE_200 = 200;

    static UsersById &Users();

    // The callback gets null for an empty id.
    static void GetUser(const std::string &id, std::string_view fields,
                        Delegate<void(const FacebookUserPtr &)> callback);
    // Sends a single request for all users. Users who could not be read are left out.
    static void GetUsers(const std::vector<std::string> &ids, std::string_view fields,
                         Delegate<void(const UsersById &)> callback);
};

}
