#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The portraits that the social network has of its people. Each is drawn from the id of its account.
class Pictures : public Service {
public:
    explicit Pictures(Frame &frame);

    // Returns the address of the account's portrait. The server is given as "http://127.0.0.1:8480".
    static std::string AddressOf(std::string_view server, std::string_view account);
};

}
