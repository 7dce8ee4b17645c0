#pragma once

#include "GameServices/msgpack/Unconverter.h"

#include <cmath>
#include <limits>
#include <utility>

// The unpacker passes a value, whatever its type, to one of these receivers. Each accepts the types that it can convert
// to its result. The unpacker is compiled for each receiver, so that the calls are inlined.
namespace gs::msgpack {

// The base of the receivers, which refuses every value.
class Accept {
public:
    explicit Accept(const char *expected) : expected(expected) {}

    void acceptNil() { refuse("nil"); }
    void acceptBoolean(bool) { refuse("bool"); }
    template <typename T>
    void acceptInteger(T) {
        constexpr const char *names[2][4]{{"byte", "ushort", "uint", "ulong"}, {"sbyte", "short", "int", "long"}};
        refuse(names[std::is_signed_v<T>][std::countr_zero(sizeof(T))]);
    }
    void acceptFloat(float) { refuse("float"); }
    void acceptDouble(double) { refuse("double"); }
    // The bytes are valid until the next value is read.
    void refer(ByteView) { refuse("byte[] or string"); }
    void acceptArray(int32_t) { refuse("array"); }
    void acceptMap(int32_t) { refuse("map"); }

private:
    [[noreturn]] void refuse(const char *found) const;

    const char *expected;
};

// Casts any integer to Result, even if that changes the sign. Throws if the integer has a larger type and lies outside
// `Range`.
template <typename Result>
struct IntegerAccept : Accept {
    using Accept::Accept;

    template <typename T>
    void acceptInteger(T number) {
        using Range = std::conditional_t<std::is_signed_v<T>, std::make_signed_t<Result>, Result>;
        if (sizeof(T) > sizeof(Result) && !std::in_range<Range>(number))
            throw MessagePackException();
        value = Result(number);
    }

    Result value = 0;
};
struct IntAccept : IntegerAccept<int32_t> {
    IntAccept() : IntegerAccept("int") {}
};
struct UIntAccept : IntegerAccept<uint32_t> {
    UIntAccept() : IntegerAccept("uint") {}
};
struct LongAccept : IntegerAccept<int64_t> {
    LongAccept() : IntegerAccept("long") {}
};
struct ULongAccept : IntegerAccept<uint64_t> {
    ULongAccept() : IntegerAccept("ulong") {}
};

struct FloatAccept : Accept {
    FloatAccept() : Accept("float") {}

    void acceptInteger(auto number) { value = float(number); }
    void acceptFloat(float number) { value = number; }
    void acceptDouble(double number) {
        using Limits = std::numeric_limits<float>;
        if (std::abs(number) > Limits::max() || (number != 0 && std::abs(number) < Limits::denorm_min()))
            throw MessagePackException("Double outside range of float");
        value = float(number);
    }

    float value = 0;
};

struct DoubleAccept : Accept {
    DoubleAccept() : Accept("double") {}

    void acceptInteger(auto number) { value = double(number); }
    void acceptFloat(float number) { value = number; }
    void acceptDouble(double number) { value = number; }

    double value = 0;
};

struct ByteArrayAccept : Accept {
    ByteArrayAccept() : Accept("byte[]") {}
    void refer(ByteView bytes) { value = bytes.Copy(); }
    Bytes value;
};

struct StringAccept : Accept {
    StringAccept() : Accept("string") {}
    void refer(ByteView bytes) {
        value = bytes.Text();
        if (!IsAscii(value))
            RequireUtf8(value);
    }
    std::string_view value;
};

struct ArrayAccept : Accept {
    ArrayAccept() : Accept("array") {}
    void acceptArray(int32_t size) { value = size; }
    int32_t value = 0;
};

struct MapAccept : Accept {
    MapAccept() : Accept("map") {}
    void acceptMap(int32_t size) { value = size; }
    int32_t value = 0;
};

// Passes everything on to a builder of trees. Integers of up to 32 bits are passed as int32_t if they fit, all others
// as int64_t.
struct ValueAccept {
    void acceptNil() { uc.writeNil(); }
    void acceptBoolean(bool flag) { uc.write(flag); }
    void acceptInteger(auto number) { uc.write(int32_t(number)); }
    void acceptInteger(int64_t number) { uc.write(number); }
    void acceptInteger(uint32_t number) { number <= INT32_MAX ? uc.write(int32_t(number)) : uc.write(int64_t(number)); }
    void acceptInteger(uint64_t number) {
        if (number > INT64_MAX)
            throw MessagePackException("unsigned long value too big for long: " + std::to_string(number));
        uc.write(int64_t(number));
    }
    void acceptFloat(float number) { uc.write(number); }
    void acceptDouble(double number) { uc.write(number); }
    void refer(ByteView bytes) { uc.write(bytes); }
    void acceptArray(int32_t size) { uc.writeArrayBegin(size); }
    void acceptMap(int32_t size) { uc.writeMapBegin(size); }

    Unconverter &uc;
};

struct SkipAccept {
    void acceptNil() {}
    void acceptBoolean(bool) {}
    void acceptInteger(auto) {}
    void acceptFloat(float) {}
    void acceptDouble(double) {}
    void refer(ByteView) {}
    void acceptArray(int32_t) {}
    void acceptMap(int32_t) {}
};

}
