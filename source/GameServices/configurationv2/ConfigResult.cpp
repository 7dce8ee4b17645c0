#include "GameServices/configurationv2/ConfigResult.h"

#include "Foundation/Format.h"
#include "Foundation/Lenient.h"

namespace gs::configurationv2 {

std::string ToText(ConfigError error) {
    static constexpr const char *names[]{"NONE",
                                         "ERROR",
                                         "HTTP_ERROR",
                                         "IO_ERROR",
                                         "SECURITY_ERROR",
                                         "BAD_JSON",
                                         "INTERNAL_ERROR",
                                         "BAD_REQUEST",
                                         "BAD_NAME",
                                         "BAD_VERSION",
                                         "ALREADY_EXISTS",
                                         "OLD_VERSION",
                                         "BAD_STATE",
                                         "BAD_TRANSITION",
                                         "BAD_DOC",
                                         "BAD_XFORM",
                                         "BAD_OBJECT",
                                         "BAD_FILTER",
                                         "ALREADY_DELETED",
                                         "EMBEDDED_NOT_FOUND",
                                         "ROOT_OVERLAP",
                                         "ROOT_CONFLICT",
                                         "EMPTY_VARIANT",
                                         "ROOT_NOT_FOUND",
                                         "BAD_PAG_OFFSET",
                                         "BAD_PAG_LIMIT",
                                         "INVALID_ROOT_NAME",
                                         "LOCKED",
                                         "WHITELIST_CONFLICT",
                                         "SELECT_CONFLICT",
                                         "NOTHING_SELECTED",
                                         "BAD_EXPRESSION",
                                         "BAD_ID",
                                         "ROOT_NOT_EMPTY",
                                         "ROOT_IN_USE",
                                         "TEST_NOT_ABORTED",
                                         "DOCUMENT_READONLY",
                                         "BAD_TIMESTAMP",
                                         "INVALID_GAME_NAME",
                                         "TEST_EXPIRED",
                                         "PUSH_IN_PROGRESS",
                                         "BAD_ENVIRONMENT",
                                         "BAD_SORT_KEY",
                                         "BAD_SORT_DIR"};
    static_assert(std::size(names) == size_t(ConfigError::BAD_SORT_DIR) + 1);
    return uint32_t(error) < std::size(names) ? names[size_t(error)] : std::to_string(int32_t(error));
}

ConfigResult ConfigResult::OfFailedRequest(const Dictionary &envelope, int32_t timeout) {
    if (Lenient<bool>(envelope, "timeout").value_or(false))
        return {Code::GetTokenTimeout, ConfigError::ERROR, 0, Format("Timed out after {0}ms", timeout)};
    return {Code::GetTokenError, ConfigError::ERROR, 0, Lenient<std::string>(envelope, "error")};
}

}
