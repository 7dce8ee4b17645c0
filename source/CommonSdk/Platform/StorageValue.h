#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/Numbers.h"

#include <cstdint>

namespace Kelvane::CommonSdk {

// A number of bytes, together with the unit in which people read and write it. Each unit is the previous one times the
// factor. In JSON it is the plain number of bytes.
template <typename UnitType, uint64_t factor>
class StorageValue {
public:
    using Unit = UnitType;

    constexpr StorageValue(uint64_t bytes = 0, Unit units = Unit()) : unsignedBytes(bytes), units(units) {}

    constexpr uint64_t UnsignedBytes() const { return unsignedBytes; }
    constexpr int64_t Bytes() const { return int64_t(unsignedBytes); }
    constexpr Unit Units() const { return units; }
    // The value in its own unit.
    constexpr double Value() const { return As(units); }
    constexpr void SetValue(double value) { unsignedBytes = From(units, value); }

    constexpr double As(Unit unit) const { return double(unsignedBytes) / double(SizeOf(unit)); }
    static constexpr uint64_t From(Unit unit, double value) { return Wrap<uint64_t>(double(SizeOf(unit)) * value); }

    // Values with different units are equal if they are the same number of bytes.
    friend constexpr bool operator==(const StorageValue &a, const StorageValue &b) {
        return a.unsignedBytes == b.unsignedBytes;
    }

    Foundation::Value ToValue() const { return unsignedBytes; }
    static StorageValue FromValue(const Foundation::Value &value) { return Convert<uint64_t>(value); }

private:
    static constexpr uint64_t SizeOf(Unit unit) {
        uint64_t size = 1;
        for (int i = 0; i < int(unit); ++i)
            size *= factor;
        return size;
    }

    uint64_t unsignedBytes;
    Unit units;
};

enum class DecimalStorageUnits { B, KB, MB, GB, TB };
using DecimalStorageValue = StorageValue<DecimalStorageUnits, 1000>;

enum class BinaryStorageUnits { B, KiB, MiB, GiB, TiB };
using BinaryStorageValue = StorageValue<BinaryStorageUnits, 1024>;

}
