/*
 * Decodes MessagePack by looking up the head byte in a table of forms and passing the value to a
 * receiver, which accepts or refuses its kind. The number, raw and container reads, skip() and
 * readValue() share readOne() and differ in their receiver. A head byte stays in headByte until
 * its value is finished, so a read that was refused or ran out of input can be repeated. The stack
 * counts the values left in each open container; an array or map is counted in the outer one when
 * it begins, so its end only pops.
 */
#include "GameServices/msgpack/MessagePackUnpacker.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "GameServices/msgpack/Accept.h"
#include "GameServices/msgpack/TreeReader.h"

namespace gs::msgpack {

void Accept::refuse(const char *found) const {
    throw MessagePackException(Format("Expected {0} but got {1} value", expected, found));
}

// Gives the receiver the next value, and consumes it only after the receiver has accepted it.
template <typename Receiver>
[[gnu::always_inline]] inline void MessagePackUnpacker::readOne(Receiver &receiver) {
    stack.checkCount();
    const Form &form = forms[getHeadByte()];
    if (form.type == ValueType::RAW) {
        readRaw(receiver, form);
        finishValue();
    } else if (form.type == ValueType::ARRAY || form.type == ValueType::MAP) {
        const bool isArray = form.type == ValueType::ARRAY;
        const int32_t size = getSize(form);
        isArray ? receiver.acceptArray(size) : receiver.acceptMap(size);
        // Only now are the size bytes consumed. finishValue() must come before the push, since it
        // lowers the count of the innermost level, which has to be the outer container.
        inp->advance();
        finishValue();
        isArray ? stack.pushArray(size) : stack.pushMap(size);
    } else if (headByte < head::fixMap) {
        receiver.acceptInteger(int32_t(headByte));
        finishValue();
    } else {
        readScalar(receiver);
        inp->advance();
        finishValue();
    }
}

template <typename Receiver>
void MessagePackUnpacker::readScalar(Receiver &receiver) {
    switch (headByte) {
    case head::nil:
        return receiver.acceptNil();
    case head::no:
    case head::yes:
        return receiver.acceptBoolean(headByte == head::yes);
    case head::float32:
        return receiver.acceptFloat(inp->getFloat());
    case head::float64:
        return receiver.acceptDouble(inp->getDouble());
    case head::uint8:
        return receiver.acceptInteger(uint8_t(inp->getByte()));
    case head::uint16:
        return receiver.acceptInteger(uint16_t(inp->getShort()));
    case head::uint32:
        return receiver.acceptInteger(uint32_t(inp->getInt()));
    case head::uint64:
        return receiver.acceptInteger(uint64_t(inp->getLong()));
    case head::int8:
        return receiver.acceptInteger(inp->getByte());
    case head::int16:
        return receiver.acceptInteger(inp->getShort());
    case head::int32:
        return receiver.acceptInteger(inp->getInt());
    case head::int64:
        return receiver.acceptInteger(inp->getLong());
    default:
        // 0xe0 to 0xff are the integers -32 to -1. A lower byte that gets here is invalid; it is
        // dropped before the throw, so the next read takes a new head byte.
        if (headByte < head::negativeFixInt)
            failInvalid(std::exchange(headByte, REQUIRE_TO_READ_HEAD));
        return receiver.acceptInteger(int8_t(headByte));
    }
}

template <typename Receiver>
[[gnu::always_inline]] inline void MessagePackUnpacker::readRaw(Receiver &receiver, const Form &form) {
    // If rawSize is set, an earlier call ran out of input or was refused inside this raw. Its size
    // bytes are already consumed then and must not be read again.
    if (!rawSize) [[likely]] {
        rawSize = size_t(getSize(form));
        rawFilled = 0;
        if (form.width > 0)
            inp->advance();
    }
    // The receiver gets the bytes straight from the input if they can be had there. Once some have
    // moved into raw, they are gone from the input, and the copy has to be completed.
    if (rawFilled > 0 || !inp->tryRefer(receiver, *rawSize)) {
        fillRaw();
        receiver.refer(ByteView(raw.data(), *rawSize));
    }
    rawSize.reset();
}

// Memory is reserved as the bytes arrive, since the announced size may be far too large.
void MessagePackUnpacker::fillRaw() {
    // For 200000 bytes, raw first grows to 65536, then to at most 65536 past what has arrived.
    // rawFilled is updated after each step, so a repeated call goes on from there. raw never
    // shrinks and may be longer than this value.
    while (rawFilled < *rawSize) {
        const size_t room = std::min(*rawSize, rawFilled + 65536);
        if (raw.size() < room)
            raw.resize(room);
        rawFilled += inp->readSome(std::span(raw.data() + rawFilled, room - rawFilled));
    }
}

int32_t MessagePackUnpacker::getSizeNumber(const Form &form) {
    const int32_t size = form.width == 1   ? uint8_t(inp->getByte())
                         : form.width == 2 ? uint16_t(inp->getShort())
                                           : inp->getInt();
    checkSize(form.type, size);
    return size;
}

template <typename Receiver>
auto MessagePackUnpacker::readAs() {
    Receiver receiver;
    readOne(receiver);
    return std::move(receiver.value);
}

template <typename Narrow, typename Receiver>
Narrow MessagePackUnpacker::readNarrow(const char *name) {
    // The value is consumed before the range check: reading 300 as an sbyte throws, and the next
    // read returns what follows it.
    const auto number = readAs<Receiver>();
    if (!std::in_range<Narrow>(number))
        throw MessagePackException(Format("{0} out of range for {1}", number, name));
    return Narrow(number);
}

int8_t MessagePackUnpacker::readByte() { return readNarrow<int8_t, IntAccept>("sbyte"); }
uint8_t MessagePackUnpacker::readUByte() { return readNarrow<uint8_t, UIntAccept>("byte"); }
int16_t MessagePackUnpacker::readShort() { return readNarrow<int16_t, IntAccept>("short"); }
uint16_t MessagePackUnpacker::readUShort() { return readNarrow<uint16_t, UIntAccept>("ushort"); }
int32_t MessagePackUnpacker::readInt() { return readAs<IntAccept>(); }
uint32_t MessagePackUnpacker::readUInt() { return readAs<UIntAccept>(); }
int64_t MessagePackUnpacker::readLong() { return readAs<LongAccept>(); }
uint64_t MessagePackUnpacker::readULong() { return readAs<ULongAccept>(); }
float MessagePackUnpacker::readFloat() { return readAs<FloatAccept>(); }
double MessagePackUnpacker::readDouble() { return readAs<DoubleAccept>(); }
Bytes MessagePackUnpacker::readByteArray() { return readAs<ByteArrayAccept>(); }
std::string_view MessagePackUnpacker::readStringView() { return readAs<StringAccept>(); }
int32_t MessagePackUnpacker::readArrayBegin() { return readAs<ArrayAccept>(); }
int32_t MessagePackUnpacker::readMapBegin() { return readAs<MapAccept>(); }

void MessagePackUnpacker::readArrayEnd(bool check) {
    if (!stack.topIsArray() || stack.getTopCount() > 0)
        skipRest("Array", stack.topIsArray(), check);
    stack.pop();
}

void MessagePackUnpacker::readMapEnd(bool check) {
    if (!stack.topIsMap() || stack.getTopCount() > 0)
        skipRest("Map", stack.topIsMap(), check);
    stack.pop();
}

void MessagePackUnpacker::skipRest(const char *name, bool isOfType, bool check) {
    if (!isOfType)
        throw MessagePackException(Format("read{0}End() is called but read{0}Begin() is not called", name));
    if (check)
        throw MessagePackException(
            Format("read{0}End(check=true) is called but the {1} is not end", name, ToLower(std::string_view(name))));
    while (stack.getTopCount() > 0)
        skip();
}

void MessagePackUnpacker::readNil() {
    if (!tryReadNil())
        throw MessagePackException("Expected nil but got not nil value");
}

bool MessagePackUnpacker::tryReadNil() {
    stack.checkCount();
    // A byte other than nil stays in headByte for the next read.
    if (getHeadByte() != head::nil)
        return false;
    finishValue();
    return true;
}

bool MessagePackUnpacker::readBoolean() {
    stack.checkCount();
    const uint8_t byte = getHeadByte();
    if (byte != head::no && byte != head::yes)
        throw MessagePackException("Expected Boolean but got not bool value");
    finishValue();
    return byte == head::yes;
}

void MessagePackUnpacker::readValue(Unconverter &builder) {
    if (builder.hasResult())
        builder.resetResult();
    ValueAccept receiver{builder};
    while (!builder.hasResult()) {
        readOne(receiver);
        // Closes the containers that are complete, innermost first: for [[1]], the 1 ends both
        // arrays. The loop stops once the builder has its result, so containers the caller opened
        // stay open even if they are used up.
        while (!builder.hasResult() && stack.getTopCount() <= 0) {
            if (stack.getDepth() == 0)
                throw Error("invalid stack");
            stack.topIsArray() ? builder.writeArrayEnd() : builder.writeMapEnd();
            stack.pop();
        }
    }
}

std::optional<Value> MessagePackUnpacker::tryReadTree() {
    stack.checkCount();
    const uint8_t first = getHeadByte();
    // Returns with no value consumed, so the caller can still read it step by step. A raw already
    // begun has lost its size bytes and can't be read from its head byte again.
    if (!triesTrees || rawSize || inp->atHand().empty())
        return std::nullopt;
    const int depth = ContainerStack::MAX_STACK_SIZE - 1 - stack.getDepth();
    TreeReader reader(inp->atHand(), {rawSizeLimit, arraySizeLimit, mapSizeLimit, depth});
    std::optional<Value> tree = reader.tryRead(first);
    triesTrees = tree.has_value();
    if (tree) {
        // The head byte was taken from the input earlier, so only the bytes after it are skipped.
        // A nil gives an optional that holds a null Value, not an empty optional.
        inp->skipAtHand(reader.getReadByteCount());
        finishValue();
    }
    return tree;
}

void MessagePackUnpacker::skip() {
    const int depth = stack.getDepth();
    SkipAccept receiver;
    do {
        readOne(receiver);
        // Pops the containers that were begun here and are used up. The outer loop ends when the
        // depth is back where it started, so the caller's own containers stay.
        while (stack.getDepth() > depth && stack.getTopCount() <= 0)
            stack.pop();
    } while (stack.getDepth() > depth);
}

void MessagePackUnpacker::reset() {
    forgetValue();
    stack.clear();
    triesTrees = true;
}

void MessagePackUnpacker::forgetValue() {
    headByte = REQUIRE_TO_READ_HEAD;
    // rawFilled can keep its value, since readRaw() sets it to 0 when it begins a raw.
    rawSize.reset();
}

void MessagePackUnpacker::failInvalid(uint8_t byte) { throw FormatError("Invalid sbyte: " + std::to_string(byte)); }

}
