#include "GameServices/async/AsyncOpHelper.h"

#include "Foundation/Lenient.h"
#include "GameServices/log/Logger.h"

namespace gs::async {

AsyncOpError::AsyncOpError(const Dictionary &result)
    : Code(Lenient<int32_t>(result, "error").value_or(-1)),
      CodeString(Lenient<std::string>(result, "error").value_or("0")), Message(Lenient<std::string>(result, "message")),
      Class(Lenient<std::string>(result, "cls")) {}

std::string AsyncOpError::UnexpectedText() const {
    return Format("Unexpected error: {0} {1} {2}", CodeString, Class, Message);
}

OptionalText FailureIn(const Dictionary &response) {
    if (!response || !response.Has("_error"))
        return std::nullopt;
    const Value failure = response["_error"];
    return failure.IsText() ? std::string(failure.AsText())
                            : Lenient<std::string>(DictionaryAt(response, "_error"), "message").value_or("");
}

AsyncOpHelper::AsyncOpHelper(AsyncOpManager &manager, SuccessCallback success, FailureCallback failure,
                             ErrorMapper mapper)
    : manager(manager), success(std::move(success)), failure(std::move(failure)), mapper(std::move(mapper)) {
    if (!this->success)
        throw APIError("Missing success callback");
    if (!this->failure)
        throw APIError("Missing failure callback");
}

void AsyncOpHelper::CallAsyncOp(std::string_view name, const Dictionary &params, Parser parser) {
    if (callbackCalled)
        return;
    manager.AsyncOp(name, params ? params : Dictionary(),
                    [self = shared_from_this(), operation = std::string(name), parser](const Dictionary &response) {
                        self->OnResponse(operation, response, parser);
                    });
}

void AsyncOpHelper::OnResponse(const std::string &name, const Dictionary &response, const Parser &parser) {
    Dictionary result = DictionaryAt(response, "r");
    for (const Dictionary &level : {response, result}) {
        if (const OptionalText message = FailureIn(level))
            return CallFailure(APIError(*message));
    }
    if (!result)
        return CallSuccess(Dictionary());
    if (result.Has("error"))
        return CallFailure(*MapErrorCode(AsyncOpError(result)));

    try {
        if (parser)
            result = parser(result);
    } catch (...) {
        constexpr std::string_view message = "Error during response parsing on {0}";
        LoggerFactory::GetLogger<AsyncOpHelper>().Error(message, name, std::current_exception());
        return CallFailure(APIError(message, name, std::current_exception()));
    }
    CallSuccess(result ? result : Dictionary());
}

void AsyncOpHelper::CallSuccess(const Dictionary &data) {
    if (!std::exchange(callbackCalled, true))
        success(data);
}

void AsyncOpHelper::CallFailure(const APIError &error) {
    if (!std::exchange(callbackCalled, true))
        failure(error);
}

APIErrorPtr AsyncOpHelper::MapErrorCode(const AsyncOpError &error) const {
    if (!mapper)
        return std::make_shared<APIError>("Unexpected error: {0} {1} {2}", error.Code, error.Class, error.Message);
    const APIErrorPtr known = mapper(error);
    return known ? known : std::make_shared<APIError>(error.UnexpectedText());
}

}
