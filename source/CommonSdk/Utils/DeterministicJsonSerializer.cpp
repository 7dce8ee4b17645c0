#include "CommonSdk/Utils/DeterministicJsonSerializer.h"

#include "Foundation/Conversion.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"

namespace Kelvane::CommonSdk {

// The fewest bytes that hold the number and its sign, lowest byte first; empty for 0.
static Bytes ShortestBytes(int64_t number) {
    Bytes bytes;
    const auto signOfLast = [&] { return int8_t(bytes.back()) < 0 ? -1 : 0; };
    while (bytes.empty() ? number != 0 : number != signOfLast()) {
        bytes.push_back(uint8_t(number));
        number >>= 8;
    }
    return bytes;
}

DeterministicJsonSerializer::DeterministicJsonSerializer(const Value &tree, ThingToDo toDo) : toDo(toDo) {
    Write(Json::WithSortedKeys(tree));
    if (toDo != ThingToDo::SerializeOnly)
        md5 = ToHex(hash.Finish(), LetterCase::Upper);
}

void DeterministicJsonSerializer::Write(const Value &value) {
    std::string_view separator;
    if (value.IsDictionary()) {
        WriteText("{");
        for (const auto &[name, member] : value.AsDictionary()) {
            WriteText(separator);
            WriteText(Json::Stringify(name));
            WriteText(":");
            Write(member);
            separator = ",";
        }
        WriteText("}");
    } else if (value.IsList()) {
        WriteText("[");
        for (const Value &item : value.AsList()) {
            WriteText(separator);
            Write(item);
            separator = ",";
        }
        WriteText("]");
    } else if (value.IsInteger()) {
        const int64_t number = Convert<int64_t>(value);
        Write(ToText(number), ShortestBytes(number));
    } else if (value.IsNumber()) {
        Write(ToText(Convert<float>(value)), {});
    } else
        WriteText(Json::Stringify(value));
}

void DeterministicJsonSerializer::Write(std::string_view piece, ByteView hashed) {
    if (toDo != ThingToDo::HashOnly)
        text += piece;
    if (toDo != ThingToDo::SerializeOnly)
        hash.Add(hashed);
}

}
