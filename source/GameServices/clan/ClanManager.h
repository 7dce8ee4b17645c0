#pragma once

namespace gs::clan {

// The player's clan.
class ClanManager {
public:
    virtual ~ClanManager() = default;
};

}
