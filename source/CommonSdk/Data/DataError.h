#pragma once

#include "CommonSdk/Utils/APIError.h"
#include "Foundation/Types.h"

#include <optional>

namespace Kelvane::CommonSdk {

// The error of every failed access to a data tree. It says where, such as "prizes[2].name". Base is the error class of
// the library that uses it.
template <typename Base>
class BasicDataError : public Base {
public:
    explicit BasicDataError(std::string message, std::optional<std::string> path = std::nullopt)
        : BasicDataError(Content{std::move(message), std::move(path), nullptr}) {}
    // Passes on an error from deeper down in the tree, adding this key or index to its path.
    BasicDataError(const std::exception_ptr &inner, std::string_view path) : BasicDataError(Wrap(inner, path)) {}

    // The message without the path.
    const std::string &OriginalMessage() const { return originalMessage; }
    const std::optional<std::string> &Path() const { return path; }

private:
    struct Content {
        std::string message;
        std::optional<std::string> path;
        std::exception_ptr inner;
    };

    explicit BasicDataError(Content content)
        : Base("{0}", content.path ? content.message + " at path " + *content.path : content.message, content.inner),
          originalMessage(std::move(content.message)), path(std::move(content.path)) {}

    // If `inner` is a data error itself, takes over its message, and puts `path` before its path. Any other error
    // becomes the cause.
    static Content Wrap(const std::exception_ptr &inner, std::string_view path) {
        try {
            std::rethrow_exception(inner);
        } catch (const BasicDataError &error) {
            return {error.originalMessage, Join(path, error.path.value_or("")), nullptr};
        } catch (const std::exception &error) {
            return {std::string(Type::OfObject(error).Name()), std::string(path), inner};
        }
    }
    static std::string Join(std::string_view path, const std::string &inner) {
        return std::string(path) + (inner.empty() || inner.starts_with('[') ? "" : ".") + inner;
    }

    std::string originalMessage;
    std::optional<std::string> path;
};

class DataError : public BasicDataError<APIError> {
    using BasicDataError::BasicDataError;
};

}
