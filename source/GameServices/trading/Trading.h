#pragma once

#include "GameServices/async/AsyncOpHelper.h"

namespace gs::trading {

enum class TradingError : int32_t {
    INVALID_ITEM_ID,
    ITEM_ID_NOT_FOUND,
    ITEM_MAX_CLAIMS_EXCEEDED,
    ITEM_ALREADY_CLAIMED_BY_USER,
    ITEM_NOT_IN_STATE,
    MAX_DAILY_CLAIMS_EXCEEDED,
    MAX_DAILY_POSTS_EXCEEDED
};

// Players post items for others to claim. Callbacks may be null.
class Trading {
public:
    using Success = async::Success;
    using Failure = async::Failure;

    virtual ~Trading() = default;

    // The caller chooses the item's id. Throws an ArgumentError unless the id has 12 characters.
    virtual void PutItem(std::string_view itemId, std::string_view itemTypeId, Success success, Failure failure) = 0;
    virtual void ClaimItem(std::string_view itemId, Success success, Failure failure) = 0;
    virtual void ClaimPrize(Success success, Failure failure) = 0;
    virtual void CancelItem(std::string_view itemId, Success success, Failure failure) = 0;
    virtual void GetItems(const List &friendIds, Success success, Failure failure) = 0;
    virtual void GetPostCount(Success success, Failure failure) = 0;

    // The functions from here on return what successful answers have last contained; 0 or null before that.
    virtual int32_t PostCount() const = 0;
    virtual int64_t LastClaimedPrizeDate() const = 0;
    virtual Dictionary FriendItems() const = 0;
    virtual Dictionary RandomItems() const = 0;
    virtual Dictionary MissedClaimsItems() const = 0;
    virtual int32_t ClaimableItems() const = 0;
    virtual int64_t NextClaimableItemsReset() const = 0;
    virtual int32_t MaxDailyClaims() const = 0;
    virtual int32_t MaxItemClaims() const = 0;
};

}
