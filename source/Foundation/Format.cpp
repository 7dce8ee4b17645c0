/*
 * Writes numbers as text in a standard or a custom format, and fills values into the placeholders
 * of a longer text. FormatNumber leads to FormatInteger or FormatFloating, which first decide what
 * kind of format they have: nothing, or a letter with digits after it, is standard, and the rest
 * is custom. Where rounding or layout is needed, the value becomes a Decimal, so that both work on
 * decimal digits and not on binary fractions; StandardText or CustomText then writes it.
 * FormatList goes through its format once and asks a FormatArgument for the text of each
 * placeholder. No state is kept between calls.
 */
#include "Foundation/Format.h"

#include "Foundation/Text.h"

#include <algorithm>
#include <charconv>

namespace Foundation {

namespace {

// A number as its decimal digits: 0.DIGITS times ten to the power of `point`, without zeros at either end. Zero has no
// digits and is never negative.
struct Decimal {
    std::string digits;
    // May be negative or larger than the number of digits: 1200 is "12" with point 4, and 0.0012
    // is "12" with point -2.
    int point = 0;
    bool negative = false;

    Decimal(std::string_view significant, int point, bool negative)
        : digits(significant), point(point), negative(negative) {
        // If there are only zeros, the search gives npos and the minimum drops them all. Each
        // leading zero that goes moves the point: "0050" with point 4 becomes "50" with point 2,
        // and then "5" with point 2.
        const size_t zeros = std::min(digits.find_first_not_of('0'), digits.size());
        digits.erase(0, zeros);
        this->point -= int(zeros);
        TrimZeros();
    }

    bool IsZero() const { return digits.empty(); }

    // The first dropped digit alone decides, which is enough for rounding half away from zero. A
    // count of 0 can still round up: 0.6 without decimals is "6" with point 0 and becomes "1" with
    // point 1. A negative count means that the value is less than a tenth of the last place, so it
    // becomes zero.
    void RoundToDigits(int count) {
        if (count >= int(digits.size()))
            return;
        const bool up = count >= 0 && digits[size_t(count)] >= '5';
        digits.resize(size_t(std::max(count, 0)));
        if (up)
            Increase();
        TrimZeros();
    }
    // 12.345 has point 2, so two decimals keep four digits: "1235", which is 12.35.
    void RoundToDecimals(int decimals) { RoundToDigits(point + decimals); }

    std::string Whole() const {
        if (point <= 0)
            return {};
        std::string whole = digits.substr(0, size_t(point));
        // Digits may end before the point: "12" with point 4 gives "1200".
        whole.resize(size_t(point), '0');
        return whole;
    }
    std::string Fraction() const {
        if (IsZero() || point >= int(digits.size()))
            return {};
        // A negative point stands for zeros right after the decimal point: "5" with point -2 gives
        // "005".
        return point >= 0 ? digits.substr(size_t(point)) : std::string(size_t(-point), '0') + digits;
    }

private:
    // Adds one to the last digit. Nines at the end would turn into zeros, which aren't stored, so
    // they are cut off: "1299" becomes "13". With nothing but nines, or no digits at all, the
    // carry becomes a new first digit, one place higher.
    void Increase() {
        const size_t last = digits.find_last_not_of('9');
        if (last == std::string::npos) {
            digits = "1";
            ++point;
            return;
        }
        digits.resize(last + 1);
        ++digits[last];
    }
    void TrimZeros() {
        // If there are only zeros, npos + 1 wraps to 0 and empties the text. Zero then loses its
        // sign below, so -0.001 rounded to two decimals shows no minus.
        digits.resize(digits.find_last_not_of('0') + 1);
        if (!digits.empty())
            return;
        point = 0;
        negative = false;
    }
};

Decimal DecimalOf(uint64_t magnitude, bool negative) {
    const std::string digits = Detail::IntegerText(magnitude);
    return {digits, int(digits.size()), negative};
}

// Rounds the value to a number of significant digits: usually the 15 that are exact in a double, or the 7 in a float.
// If the result is rounded further, 2.675 becomes 2.68, although the double lies a little below 2.675.
template <typename T>
Decimal DecimalOf(T value, int digits) {
    std::array<char, 40> buffer;
    const char *end =
        std::to_chars(buffer.begin(), buffer.end(), std::abs(value), std::chars_format::scientific, digits - 1).ptr;
    const std::string_view text(buffer.data(), end);
    const size_t exponentAt = text.find('e');
    int exponent = 0;
    // from_chars accepts a minus but no plus, so a plus is skipped.
    std::from_chars(text.data() + exponentAt + (text[exponentAt + 1] == '+' ? 2 : 1), end, exponent);
    // The text has one digit before its point, a Decimal has none, hence the 1: 150 is written as
    // 1.50...e+02 and becomes "15" with point 3.
    return {Replace(text.substr(0, exponentAt), ".", ""), exponent + 1, value < 0};
}

// The width must not be negative, as it would become a huge size_t.
std::string PadZeros(std::string_view digits, int width) { return PadStart(digits, size_t(width), '0'); }

std::string GroupThousands(std::string_view whole) {
    std::string grouped;
    for (size_t i = 0; i < whole.size(); ++i) {
        // A comma goes where a multiple of three digits is still to come: "1234567" gets one
        // before the 2 and one before the 5.
        if (i > 0 && (whole.size() - i) % 3 == 0)
            grouped += ',';
        grouped += whole[i];
    }
    return grouped;
}

std::string ExponentText(char letter, int exponent, int width) {
    return std::string(1, letter) + (exponent < 0 ? '-' : '+') + PadZeros(ToText(std::abs(exponent)), width);
}

// The number without its sign, such as "1234.50".
std::string FixedText(const Decimal &number, int decimals, bool grouped) {
    // A value below one has no whole digits and gets a single zero.
    const std::string whole = PadZeros(number.Whole(), 1);
    std::string text = grouped ? GroupThousands(whole) : whole;
    if (decimals > 0) {
        std::string fraction = number.Fraction();
        // Fills up with zeros. The number must already be rounded to `decimals`, since further
        // digits would be cut off here without rounding.
        fraction.resize(size_t(decimals), '0');
        text += '.' + fraction;
    }
    return text;
}

std::string ScientificText(const Decimal &number, int decimals, char letter, int exponentWidth) {
    std::string digits = number.digits;
    // Expects at most decimals + 1 digits: 1234 with three decimals gives 1.234E+003. Zero has no
    // digits, so this fills it with zeros, and its exponent is set to 0 below, where the point
    // would give -1.
    digits.resize(size_t(decimals) + 1, '0');
    if (decimals > 0)
        digits.insert(1, ".");
    return digits + ExponentText(letter, number.IsZero() ? 0 : number.point - 1, exponentWidth);
}

// The text in the format "G" with a number of digits.
std::string GeneralText(const Decimal &number, int digits, char letter) {
    // Belongs to the rounded number: 999.6 in "G3" is 1000 by now, and its exponent 3 isn't below
    // the 3 digits, so the text is 1E+03. 0.0001 is still written out, while 0.00001 becomes
    // 1E-05.
    const int exponent = number.point - 1;
    if (!number.IsZero() && (exponent <= -5 || exponent >= digits))
        return ScientificText(number, int(number.digits.size()) - 1, letter == 'g' ? 'e' : 'E', 2);
    return FixedText(number, int(number.Fraction().size()), false);
}

[[noreturn]] void ThrowFormat(std::string_view format) {
    throw FormatError("Unknown number format: \"" + std::string(format) + "\"");
}

// Works on its own copy of the number, as rounding changes it. The sign is added last, when it is
// settled whether the number rounds to zero.
std::string StandardText(Decimal number, char letter, std::optional<int> precision, std::string_view format) {
    const int decimals = precision.value_or(2);
    std::string text;
    switch (letter) {
    case 'F':
    case 'f':
    case 'N':
    case 'n':
        number.RoundToDecimals(decimals);
        text = FixedText(number, decimals, letter == 'N' || letter == 'n');
        break;
    case 'C':
    case 'c':
        number.RoundToDecimals(decimals);
        text = "$" + FixedText(number, decimals, true);
        break;
    case 'P':
    case 'p':
        // Moving the point multiplies by 100. Zero has to keep its point 0, or Whole would make
        // "00" of it.
        if (!number.IsZero())
            number.point += 2;
        number.RoundToDecimals(decimals);
        text = FixedText(number, decimals, true) + "%";
        break;
    case 'E':
    case 'e':
        number.RoundToDigits(precision.value_or(6) + 1);
        text = ScientificText(number, precision.value_or(6), letter, 3);
        break;
    case 'G':
    case 'g':
        // Both callers return earlier for "G" without a number or with 0, so the precision is set
        // and at least 1 here.
        number.RoundToDigits(*precision);
        text = GeneralText(number, *precision, letter);
        break;
    // Letters that suit another kind of number end here too, such as "X" for a double.
    default:
        ThrowFormat(format);
    }
    return number.negative ? "-" + text : text;
}

// One of the parts between the semicolons of a custom format.
class CustomSection {
public:
    explicit CustomSection(std::string_view format) {
        while (!format.empty())
            ReadToken(format);
        // Each comma after the last digit place divides by 1000; commas between digit places separate groups.
        scale -= 3 * trailingCommas;
    }

    // Writes the number without its sign. Returns nullopt if a number that isn't zero would show as zero.
    std::optional<std::string> Write(Decimal number) const {
        const bool wasZero = number.IsZero();
        int exponent = 0;
        if (!wasZero) {
            // Applies percent signs and trailing commas together: "0,," has the scale -6 and shows
            // 12345678 as 12.
            number.point += scale;
            if (exponentWidth > 0) {
                // The whole places are filled with digits, and the exponent takes up the
                // difference: 1234 in "0.0E+0" gets point 1 and exponent 3.
                exponent = number.point - wholePlaces;
                number.point = wholePlaces;
            }
        }
        number.RoundToDecimals(fractionPlaces);
        // Rounding up can add a place: 9.96 in "0.0E+0" becomes 10, which is turned into 1.0 with
        // the exponent 1.
        if (exponentWidth > 0 && number.point > wholePlaces && !number.IsZero()) {
            --number.point;
            ++exponent;
        }
        if (number.IsZero() && !wasZero)
            return std::nullopt;
        return Fill(number, exponent);
    }

private:
    enum class Kind { Literal, Whole, Point, Fraction, Exponent };
    struct Token {
        Kind kind;
        std::string text;
    };

    // Neighbouring literals are joined in one token, since ReadToken passes on ordinary text byte
    // by byte.
    void AddLiteral(std::string_view text) {
        if (tokens.empty() || tokens.back().kind != Kind::Literal)
            tokens.push_back({Kind::Literal, {}});
        tokens.back().text += text;
    }

    void AddPlace(bool zero) {
        if (hasPoint) {
            ++fractionPlaces;
            // A zero forces all fraction places up to its own: "0.0#0" shows at least three
            // decimals.
            leastFraction = zero ? fractionPlaces : leastFraction;
            tokens.push_back({Kind::Fraction, {}});
        } else {
            // Commas before this place turn out to stand between two places, so they ask for
            // groups and no longer count as divisions.
            grouped |= trailingCommas > 0;
            trailingCommas = 0;
            ++wholePlaces;
            // Counts from the first '0' on, so "#0#" shows at least two digits.
            leastWhole += zero || leastWhole > 0 ? 1 : 0;
            tokens.push_back({Kind::Whole, {}});
        }
    }

    // Reads an exponent: "E0", "E+0" or "E-0" with any number of zeros.
    bool ReadExponent(std::string_view &format) {
        const bool hasSign = format.size() > 1 && (format[1] == '+' || format[1] == '-');
        const size_t zeros = hasSign ? 2 : 1;
        const size_t end = std::min(format.find_first_not_of('0', zeros), format.size());
        // Without a zero, or after an earlier exponent, ReadToken takes the letter as ordinary
        // text.
        if (end <= zeros || exponentWidth > 0)
            return false;
        exponentWidth = int(std::min<size_t>(end - zeros, 10));
        // Keeps the letter and the sign for Fill, which shows a plus for "E+" but not for "E0" or
        // "E-0".
        tokens.push_back({Kind::Exponent, std::string(format.substr(0, zeros))});
        format.remove_prefix(end);
        return true;
    }

    // Takes at least one character off the front, so the loop in the constructor ends.
    void ReadToken(std::string_view &format) {
        const char first = format.front();
        if ((first == 'E' || first == 'e') && ReadExponent(format))
            return;
        format.remove_prefix(1);
        switch (first) {
        case '0':
        case '#':
            AddPlace(first == '0');
            break;
        case '.':
            if (!hasPoint)
                tokens.push_back({Kind::Point, {}});
            hasPoint = true;
            break;
        case ',':
            // A comma counts after a whole place and before the point; elsewhere it is dropped.
            trailingCommas += wholePlaces > 0 && !hasPoint ? 1 : 0;
            break;
        case '%':
            scale += 2;
            AddLiteral("%");
            break;
        case '\\':
            AddLiteral(format.substr(0, 1));
            format.remove_prefix(std::min<size_t>(1, format.size()));
            break;
        case '\'':
        case '"': {
            // A quote that isn't closed runs to the end of the section.
            const size_t end = std::min(format.find(first), format.size());
            AddLiteral(format.substr(0, end));
            format.remove_prefix(std::min(end + 1, format.size()));
            break;
        }
        default:
            AddLiteral(std::string_view(&first, 1));
        }
    }

    // The number must be rounded to fractionPlaces, so that its fraction has no more digits than
    // places.
    std::string Fill(const Decimal &number, int exponent) const {
        const std::string whole = PadZeros(number.Whole(), leastWhole);
        std::string fraction = number.Fraction();
        fraction.resize(std::max(fraction.size(), size_t(leastFraction)), '0');

        std::string text;
        // How many digits before the decimal point are still to be written. If there are more digits than places, the
        // first place takes the surplus.
        size_t wholeLeft = whole.size();
        size_t fractionDone = 0;
        int placesLeft = wholePlaces;
        // Writes digits until `keep` are left. 12345678 in "000-0000" has eight digits for seven
        // places: the first place writes "12" and the others one digit each, which gives
        // 1234-5678.
        const auto writeWhole = [&](int keep) {
            for (; wholeLeft > size_t(keep); --wholeLeft) {
                text += whole[whole.size() - wholeLeft];
                // A comma follows if a multiple of three digits comes after this one: for 1234 it
                // stands after the 1.
                if (grouped && wholeLeft > 1 && wholeLeft % 3 == 1)
                    text += ',';
            }
        };
        for (const Token &token : tokens) {
            switch (token.kind) {
            case Kind::Literal:
                text += token.text;
                break;
            case Kind::Whole:
                writeWhole(--placesLeft);
                break;
            case Kind::Point:
                // Matters for a format without whole places: ".00" still shows 12.5 as 12.50.
                writeWhole(0);
                text += fraction.empty() ? "" : ".";
                break;
            case Kind::Fraction:
                if (fractionDone < fraction.size())
                    text += fraction[fractionDone++];
                break;
            case Kind::Exponent:
                text += token.text.front();
                text += exponent < 0 ? "-" : token.text.ends_with('+') ? "+" : "";
                text += PadZeros(ToText(std::abs(exponent)), exponentWidth);
            }
        }
        return text;
    }

    std::vector<Token> tokens;
    int wholePlaces = 0;
    // The number of whole digits to show at least, filled up with zeros in front.
    int leastWhole = 0;
    int fractionPlaces = 0;
    int leastFraction = 0;
    int exponentWidth = 0;
    int trailingCommas = 0;
    // The number is multiplied by ten to this power before it is rounded.
    int scale = 0;
    bool hasPoint = false;
    bool grouped = false;
};

// Semicolons in quotes or after a backslash don't split, by the same rules as in ReadToken. There
// is at least one section, even if it is empty. The sections point into `format`.
std::vector<std::string_view> SplitSections(std::string_view format) {
    std::vector<std::string_view> sections;
    size_t start = 0;
    char quote = 0;
    for (size_t i = 0; i < format.size(); ++i) {
        const char current = format[i];
        if (quote != 0) {
            quote = current == quote ? '\0' : quote;
        } else if (current == '\'' || current == '"') {
            quote = current;
        } else if (current == '\\') {
            ++i;
        } else if (current == ';') {
            sections.push_back(format.substr(start, i - start));
            start = i + 1;
        }
    }
    sections.push_back(format.substr(start));
    return sections;
}

// Returns the number in a custom format. Its sections are for positive numbers, for negative ones (which then show no
// sign) and for zero; the first stands in for those that are missing.
std::string CustomText(const Decimal &number, std::string_view format) {
    const std::vector<std::string_view> sections = SplitSections(format);
    const auto has = [&](size_t index) { return index < sections.size() && !sections[index].empty(); };
    const CustomSection positive(sections[0]);
    if (!number.IsZero()) {
        const bool ownNegative = number.negative && has(1);
        const auto text = (ownNegative ? CustomSection(sections[1]) : positive).Write(number);
        if (text)
            return number.negative && !ownNegative ? "-" + *text : *text;
    }
    // A number that rounds to zero comes here too: -0.001 in "0.00" gives "0.00" without a minus.
    // Write returns a text whenever it is given zero itself, so the result needs no check.
    return *(has(2) ? CustomSection(sections[2]) : positive).Write(Decimal("", 0, false));
}

// A letter, maybe with a number after it, such as "F2".
struct StandardFormat {
    char letter = 0;
    std::optional<int> precision;
};

// Returns nullopt for a custom format. A letter with digits is taken as standard, so "E0" asks for
// the precision 0 and isn't a custom exponent.
std::optional<StandardFormat> ReadStandardFormat(std::string_view format) {
    if (format.empty())
        return StandardFormat{'G', {}};
    const std::string_view digits = format.substr(1);
    if (!IsLetter(char32_t(format[0])) || digits.find_first_not_of("0123456789") != std::string_view::npos)
        return std::nullopt;
    if (digits.size() > 2)
        ThrowFormat(format);
    return StandardFormat{format[0], TryParse<int>(digits)};
}

template <typename T>
std::string FormatInteger(T value, int bytes, std::string_view format) {
    const bool negative = value < 0;
    // Negating after the cast also works for the smallest int64_t, whose magnitude doesn't fit
    // into an int64_t.
    const uint64_t magnitude = negative ? 0 - uint64_t(value) : uint64_t(value);
    const auto standard = ReadStandardFormat(format);
    if (!standard)
        return CustomText(DecimalOf(magnitude, negative), format);
    const int width = standard->precision.value_or(0);
    switch (standard->letter) {
    case 'D':
    case 'd':
        // The width counts digits without the sign: -42 in "D5" gives -00042.
        return (negative ? "-" : "") + PadZeros(ToText(magnitude), width);
    case 'X':
    case 'x': {
        std::array<char, 16> buffer;
        // The value was widened to 64 bits, so the mask keeps the bytes of its own type: an int8_t
        // of -1 gives FF and not sixteen F. `bytes` must be from 1 to 8, or the shift is
        // undefined.
        const uint64_t bits = uint64_t(value) & (~uint64_t(0) >> (64 - 8 * bytes));
        const std::string digits(buffer.begin(), std::to_chars(buffer.begin(), buffer.end(), bits, 16).ptr);
        return PadZeros(standard->letter == 'X' ? ToUpper(digits) : digits, width);
    }
    case 'G':
    case 'g':
    case 'R':
    case 'r':
        // With another number after the letter, StandardText takes over, which rounds for "G" and
        // refuses "R".
        if (width == 0)
            return ToText(value);
    }
    return StandardText(DecimalOf(magnitude, negative), standard->letter, standard->precision, format);
}

template <typename T>
std::string FormatFloating(T value, std::string_view format) {
    // Infinity and NaN are written without an exponent, which DecimalOf needs to find, so they
    // ignore the format.
    if (!std::isfinite(value))
        return ToText(value);
    constexpr int trusted = sizeof(T) == sizeof(double) ? 15 : 7;
    const auto standard = ReadStandardFormat(format);
    if (!standard)
        return CustomText(DecimalOf(value, trusted), format);
    const char letter = char(ToUpper(char32_t(standard->letter)));
    const int precision = standard->precision.value_or(0);
    if (letter == 'R' || (letter == 'G' && precision == 0))
        return ToText(value);
    // Asking for more digits than are exact gives as many as tell any two values apart: 0.1 in
    // "G17" is 0.10000000000000001. "F20" stays with 15 digits and is filled up with zeros.
    const bool exact = (letter == 'G' || letter == 'E') && precision > trusted;
    const int digits = exact ? std::numeric_limits<T>::max_digits10 : trusted;
    return StandardText(DecimalOf(value, digits), standard->letter, standard->precision, format);
}

// One {index,width:format} without its braces.
struct Placeholder {
    size_t index = 0;
    int width = 0;
    std::string_view format;
};

Placeholder ReadPlaceholder(std::string_view text) {
    constexpr int widest = 1000;
    // The colon is looked for before the comma, so the comma in {0:#,##0} belongs to the format
    // and not to a width.
    const size_t formatAt = std::min(text.find(':'), text.size());
    const std::string_view head = text.substr(0, formatAt);
    const size_t widthAt = std::min(head.find(','), head.size());
    const auto index = TryParse<uint16_t>(head.substr(0, widthAt), NumberStyle::WhiteSpace);
    const auto width = widthAt < head.size() ? TryParse<int>(head.substr(widthAt + 1)) : 0;
    if (!index || !width || std::abs(*width) > widest)
        throw FormatError("Not a valid place in a format: {" + std::string(text) + "}");
    return {*index, *width, text.substr(std::min(formatAt + 1, text.size()))};
}

// Text that is longer than the width isn't cut. Its length is taken from Utf16Length and not from
// the number of bytes.
void AppendAligned(std::string &text, std::string_view part, int width) {
    const auto padding = size_t(std::max(std::abs(width) - int(Utf16Length(part)), 0));
    text.append(width > 0 ? padding : 0, ' ');
    text += part;
    text.append(width < 0 ? padding : 0, ' ');
}

}

namespace Detail {

std::string FormatNumber(int64_t value, int bytes, std::string_view format) {
    return FormatInteger(value, bytes, format);
}

std::string FormatNumber(uint64_t value, int bytes, std::string_view format) {
    return FormatInteger(value, bytes, format);
}

std::string FormatNumber(double value, std::string_view format) { return FormatFloating(value, format); }

std::string FormatNumber(float value, std::string_view format) { return FormatFloating(value, format); }

}

std::string FormatArgument::Write(std::string_view format) const {
    // Text ignores the format. nullptr and an empty optional end here as well, since the variant
    // starts out as an empty string_view.
    if (const auto *text = std::get_if<std::string_view>(&content))
        return std::string(*text);
    const auto &writable = std::get<Writable>(content);
    // The function is the WriteAs that was made for the value's type, so it can cast the bare
    // pointer back.
    return writable.write(writable.value, format);
}

std::string FormatList(std::string_view format, std::span<const FormatArgument> arguments) {
    std::string text;
    while (!format.empty()) {
        const size_t brace = std::min(format.find_first_of("{}"), format.size());
        text += format.substr(0, brace);
        format.remove_prefix(brace);
        if (format.empty())
            break;
        // Has to come before the search for a placeholder: "{{0}}" gives {0} and uses no argument.
        if (format.starts_with("{{") || format.starts_with("}}")) {
            text += format.front();
            format.remove_prefix(2);
            continue;
        }
        // The first closing brace ends the placeholder, so a format inside can't contain one.
        // Position 0 means a closing brace that nothing opened.
        const size_t end = format.find('}');
        if (end == 0 || end == std::string_view::npos)
            throw FormatError("A brace in a format has no partner: " + std::string(format));
        const Placeholder place = ReadPlaceholder(format.substr(1, end - 1));
        if (place.index >= arguments.size())
            throw FormatError("A format asks for argument " + ToText(place.index) + " of " + ToText(arguments.size()));
        // The argument's text goes straight to the result, so braces in it have no effect.
        AppendAligned(text, arguments[place.index].Write(place.format), place.width);
        format.remove_prefix(end + 1);
    }
    return text;
}

}
