#include "Foundation/Json.h"

#include <cstdlib>

// Checks that every text is either refused or, when written again, reads back the same.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    const std::string_view text(reinterpret_cast<const char *>(data), size);
    try {
        const Value value = Json::Parse(text);
        for (const std::string &written :
             {Json::Stringify(value), Json::Stringify(value, true), Json::Stringify(Json::WithSortedKeys(value))})
            if (Json::Parse(written) != value)
                std::abort();
    } catch (const JsonError &) {
    }
    try {
        Json::Parse(Json::ToStrict(text));
    } catch (const JsonError &) {
    }
    return 0;
}
