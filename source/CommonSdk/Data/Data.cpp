#include "CommonSdk/Data/Data.h"

#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::CommonSdk {

Dictionary DataBasics::MakeDictionary(std::span<const Value> keysAndValues) {
    if (keysAndValues.size() % 2 != 0)
        throw OutOfRangeError("The last key has no value");
    const Dictionary dictionary;
    dictionary.Reserve(keysAndValues.size() / 2);
    for (size_t index = 0; index < keysAndValues.size(); index += 2)
        dictionary.Add(keysAndValues[index].AsText(), keysAndValues[index + 1]);
    return dictionary;
}

bool DataBasics::IsValidNumber(const Value &value) { return !value.Is<double>() || std::isfinite(value.Get<double>()); }

std::exception_ptr DataBasics::FindError(const List &list) {
    for (const Value &item : list ? list : List())
        if (const std::exception_ptr *error = item.Unbox<std::exception_ptr>())
            return *error;
    return nullptr;
}

void DataLibrary::LogInvalidNumber(const std::string &message) {
    LoggerManager::GetLogger("gs.data.Data").Error(message);
}

void DataLibrary::LogUnsupportedType(const std::string &message) {
    LoggerManager::GetLogger("Kelvane.CommonSdk.Data.JSON").Info(message);
}

}
