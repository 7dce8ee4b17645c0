/*
 * Decodes a whole value with everything nested in it, by recursion over bytes that are already in
 * memory. read() picks the kind from the head byte and builds the content in place in a Value that
 * is still null. Input that is too short, too deep, too large or of an unexpected kind raises a
 * MessagePackException, which tryRead() turns into an empty result.
 */
#include "GameServices/msgpack/TreeReader.h"

#include "GameServices/msgpack/Format.h"
#include "GameServices/msgpack/MessagePackException.h"

namespace gs::msgpack {

[[noreturn]] static void GiveUpOnTree() { throw MessagePackException(); }

// Fills a value that is null. That is faster than assigning to it.
template <typename T>
static void FillNull(Value &to, T &&content) {
    std::construct_at(&to, std::forward<T>(content));
}

inline const uint8_t *TreeReader::takeBytes(size_t count) {
    if (count > size_t(end - next))
        GiveUpOnTree();
    return std::exchange(next, next + count);
}

template <typename T>
T TreeReader::take() {
    T number;
    // The number may be unaligned, so it is copied out. Its bytes come most significant first: 01
    // 00 as uint16 is 256.
    std::memcpy(&number, takeBytes(sizeof number), sizeof number);
    return Swapped(number);
}

inline size_t TreeReader::takeSize(uint8_t headByte, int32_t limit) {
    const Form &form = forms[headByte];
    // Sizes inside the head byte are at most 31 and skip the limit. Of the others, a size equal to
    // the limit already gives up.
    if (form.width == 0) [[likely]]
        return form.size;
    const size_t size = form.width == 1 ? take<uint8_t>() : form.width == 2 ? take<uint16_t>() : take<uint32_t>();
    if (size >= size_t(limit))
        GiveUpOnTree();
    return size;
}

[[gnu::always_inline]] inline std::string_view TreeReader::takeText(uint8_t headByte) {
    // 0xa5 is a text of 5 bytes: the upper three bits mark the kind, the lower five hold the size.
    // Map keys come through here too, so a key that is not raw ends the attempt.
    const bool isShort = (headByte & 0xe0) == head::fixRaw;
    if (!isShort && forms[headByte].type != ValueType::RAW)
        GiveUpOnTree();
    const size_t size = isShort ? headByte & 0x1f : takeSize(headByte, limits.raw);
    const std::string_view text = ByteView(takeBytes(size), size).Text();
    if (!IsAscii(text))
        RequireUtf8(text);
    return text;
}

inline void TreeReader::enter(size_t values) {
    // Runs before room is made for the elements, so a claimed count above what unpromised still
    // allows fails first. The caller gives the depth back when its container is complete;
    // unpromised is not given back.
    if (--limits.depth < 0 || values > unpromised)
        GiveUpOnTree();
    unpromised -= values;
}

[[gnu::always_inline]] inline void TreeReader::read(uint8_t headByte, Value &to) {
    const ValueType type = forms[headByte].type;
    // One cast serves both ranges: 0x05 is 5 and 0xff is -1.
    if (headByte < head::fixMap || headByte >= head::negativeFixInt)
        FillNull(to, int32_t(int8_t(headByte)));
    else if (type == ValueType::RAW)
        FillNull(to, takeText(headByte));
    else if (type == ValueType::MAP)
        readMap(headByte, to);
    else if (type == ValueType::ARRAY)
        readArray(headByte, to);
    else
        readScalar(headByte, to);
}

std::optional<Value> TreeReader::tryRead(uint8_t headByte) {
    try {
        Value tree;
        read(headByte, tree);
        return tree;
    } catch (const MessagePackException &) {
        return std::nullopt;
    }
}

void TreeReader::readScalar(uint8_t headByte, Value &to) {
    switch (headByte) {
    case head::nil:
        return;
    case head::no:
    case head::yes:
        return FillNull(to, headByte == head::yes);
    case head::float32:
        return FillNull(to, double(take<float>()));
    case head::float64:
        return FillNull(to, take<double>());
    case head::uint8:
        return FillNull(to, int32_t(take<uint8_t>()));
    case head::uint16:
        return FillNull(to, int32_t(take<uint16_t>()));
    case head::uint32:
        // Can exceed INT32_MAX, so it is kept in 64 bits; the narrower ones fit int32_t.
        return FillNull(to, int64_t(take<uint32_t>()));
    case head::uint64:
        return FillNull(to, take<uint64_t>());
    case head::int8:
        return FillNull(to, int32_t(take<int8_t>()));
    case head::int16:
        return FillNull(to, int32_t(take<int16_t>()));
    case head::int32:
        return FillNull(to, take<int32_t>());
    case head::int64:
        return FillNull(to, take<int64_t>());
    default:
        GiveUpOnTree();
    }
}

void TreeReader::readArray(uint8_t headByte, Value &to) {
    const size_t count = takeSize(headByte, limits.array);
    enter(count);
    List list;
    list.Resize(count);
    for (Value &element : list.Items())
        read(take<uint8_t>(), element);
    ++limits.depth;
    FillNull(to, std::move(list));
}

void TreeReader::readMap(uint8_t headByte, Value &to) {
    const size_t count = takeSize(headByte, limits.map);
    // Each entry is a key and a value.
    enter(2 * count);
    Dictionary dictionary;
    dictionary.Reserve(count);
    for (size_t index = 0; index < count; ++index) {
        Value &value = dictionary.Slot(takeText(take<uint8_t>()));
        // If the count hasn't grown, the key was there before, as with the second a in {a: 1, a:
        // 2}. Its slot may already be filled, and FillNull() needs a null one.
        if (dictionary.Count() == index)
            GiveUpOnTree();
        read(take<uint8_t>(), value);
    }
    ++limits.depth;
    FillNull(to, std::move(dictionary));
}

}
