#pragma once

#include "GameServices/OptionalText.h"

namespace gs::configurationv2 {

// What the configuration server gives as "code" when it refuses.
enum class ConfigError : int32_t {
    NONE,
    ERROR,
    HTTP_ERROR,
    IO_ERROR,
    SECURITY_ERROR,
    BAD_JSON,
    INTERNAL_ERROR,
    BAD_REQUEST,
    BAD_NAME,
    BAD_VERSION,
    ALREADY_EXISTS,
    OLD_VERSION,
    BAD_STATE,
    BAD_TRANSITION,
    BAD_DOC,
    BAD_XFORM,
    BAD_OBJECT,
    BAD_FILTER,
    ALREADY_DELETED,
    EMBEDDED_NOT_FOUND,
    ROOT_OVERLAP,
    ROOT_CONFLICT,
    EMPTY_VARIANT,
    ROOT_NOT_FOUND,
    BAD_PAG_OFFSET,
    BAD_PAG_LIMIT,
    INVALID_ROOT_NAME,
    LOCKED,
    WHITELIST_CONFLICT,
    SELECT_CONFLICT,
    NOTHING_SELECTED,
    BAD_EXPRESSION,
    BAD_ID,
    ROOT_NOT_EMPTY,
    ROOT_IN_USE,
    TEST_NOT_ABORTED,
    DOCUMENT_READONLY,
    BAD_TIMESTAMP,
    INVALID_GAME_NAME,
    TEST_EXPIRED,
    PUSH_IN_PROGRESS,
    BAD_ENVIRONMENT,
    BAD_SORT_KEY,
    BAD_SORT_DIR,
};
// The error's name, or its number if it has no name.
std::string ToText(ConfigError error);

// How a poll, or the update that it has led to, has ended.
struct ConfigResult {
    enum class Code {
        Unchanged,
        Changed,
        // Another update is in progress.
        Busy,
        GetTokenNetworkError,
        GetTokenHTTPError,
        GetTokenTimeout,
        GetTokenError,
        RedeemNetworkError,
        RedeemHTTPError,
        RedeemTimeout,
        // The device could not store, open or apply the update.
        RedeemError,
        ConfigServerError,
    };

    // Returns GetTokenTimeout or GetTokenError. The timeout, in milliseconds, is only for the message.
    static ConfigResult OfFailedRequest(const Dictionary &envelope, int32_t timeout);

    bool IsSuccess() const { return Result <= Code::Changed; }
    bool IsError() const { return !IsSuccess(); }
    bool IsBusy() const { return Result == Code::Busy; }
    bool IsTimeout() const { return Result == Code::GetTokenTimeout || Result == Code::RedeemTimeout; }

    Code Result;
    ConfigError Error = ConfigError::NONE;
    int32_t HTTPStatus = 0;
    OptionalText Message;
};

}
