#include "GameServices/xform/JXformHeader.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "GameServices/xform/JXformUnpacker.h"

namespace gs::xform {

std::string ToText(JXformOpType type) {
    static constexpr const char *names[]{"DELETE", "SET", "RECUR", "TRUNCATE", "APPEND", "INSERT", "MOVE", "NONE"};
    return names[size_t(type)];
}

JXformHeader::JXformHeader(uint8_t major, uint8_t minor, int64_t xformFP, int64_t baseFP, int64_t outputFP,
                           bool replacement, bool oldValues, bool unoptimized)
    : major{major}, minor{minor}, xformFP(xformFP), baseFP(baseFP), outputFP(outputFP) {
    int bit = 0;
    for (const bool isSet :
         {xformFP != ABSENT, baseFP != ABSENT, outputFP != ABSENT, replacement, oldValues, unoptimized})
        flags |= uint16_t(isSet << bit++);
}

JXformHeader::JXformHeader(ByteView data) : JXformHeader(JXformUnpacker(data).readHeader()) {}

int64_t JXformHeader::getLong(ByteView data, size_t index) {
    return msgpack::ByteArrayInput(data, index, sizeof(int64_t)).getLong();
}

size_t JXformHeader::getSize() const {
    return 8 + 8 * size_t((xformFP != ABSENT) + (baseFP != ABSENT) + (outputFP != ABSENT));
}

void JXformHeader::buildString(std::string &sb, bool pretty, int indentLevel) const {
    static constexpr std::string_view names[]{"xformFP",     "baseFP",    "outputFP",
                                              "replacement", "originals", "unoptimized"};
    const std::string separator = pretty ? ",\n" + std::string(size_t(4 * indentLevel), ' ') : ",";
    const auto add = [&](std::string_view name, const std::string &value) {
        sb += Format("\"{0}\":{1}{2}{3}", name, pretty ? " " : "", value, separator);
    };

    std::vector<std::string_view> set;
    for (size_t bit = 0; bit < std::size(names); ++bit)
        if (flags >> bit & 1)
            set.push_back(names[bit]);
    add("version", Format("{0}.{1}", major, minor));
    add("flags", '"' + Join("|", set) + '"');
    const int64_t fingerprints[]{xformFP, baseFP, outputFP};
    for (size_t bit = 0; bit < std::size(fingerprints); ++bit)
        if (fingerprints[bit] != ABSENT)
            add(names[bit], std::to_string(fingerprints[bit]));
}

}
