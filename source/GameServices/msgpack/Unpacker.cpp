#include "GameServices/msgpack/Unpacker.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "GameServices/msgpack/MessagePack.h"
#include "GameServices/msgpack/Unconverter.h"

namespace gs::msgpack {

Value Unpacker::readValue() {
    Unconverter builder;
    readValue(builder);
    return builder.getResult();
}

void AbstractUnpacker::readInto(const Slot &to, const Template<> *tmpl) {
    if (tryReadNil())
        to.Clear();
    else
        (msgpack ? *msgpack : MessagePack::globalMessagePack()).readInto(*this, to, tmpl);
}

void AbstractUnpacker::checkSize(ValueType type, int32_t size) const {
    const int32_t limit = type == ValueType::RAW   ? rawSizeLimit
                          : type == ValueType::MAP ? mapSizeLimit
                                                   : arraySizeLimit;
    if (size < 0 || size >= limit)
        throw SizeLimitException(Format("Size of {0} ({1}) over limit at {2}", ToLower(ToText(type)), size, limit));
}

}
