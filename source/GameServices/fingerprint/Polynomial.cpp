/*
 * Calculates with polynomials stored as sets of exponents, highest first. Xor is the addition;
 * multiply, mod and gcd are built on it and on shifting, and return new objects.
 */
#include "GameServices/fingerprint/Polynomial.h"

#include "Foundation/Text.h"

namespace gs::fingerprint {

Polynomial Polynomial::createFromLong(int64_t l) {
    Polynomial result;
    // Reads the sign bit too, so a negative number has the term x^63.
    for (int bit = 0; bit < 64; ++bit)
        if (l >> bit & 1)
            result.degrees.insert(bit);
    return result;
}

Polynomial Polynomial::multiply(const Polynomial &p) const {
    Polynomial product;
    // Equal terms cancel: (x + 1) times itself is x^2 + x + x + 1, which leaves x^2 + 1.
    for (const int64_t k : degrees)
        product = product.Xor(p.shiftLeft(k));
    return product;
}

Polynomial Polynomial::And(const Polynomial &p) const {
    Polynomial result = *this;
    std::erase_if(result.degrees, [&](int64_t k) { return !p.hasDegree(k); });
    return result;
}

Polynomial Polynomial::Or(const Polynomial &p) const {
    Polynomial result = *this;
    result.degrees.insert(p.degrees.begin(), p.degrees.end());
    return result;
}

Polynomial Polynomial::Xor(const Polynomial &p) const {
    Polynomial result = *this;
    for (const int64_t k : p.degrees)
        if (result.degrees.erase(k) == 0)
            result.degrees.insert(k);
    return result;
}

Polynomial Polynomial::mod(const Polynomial &p) const {
    Polynomial remainder = *this;
    // Each step cancels the leading term, so the degree falls until it is below that of p. Without
    // the check for zero the loop would never end, as even an empty remainder has degree -1.
    while (!p.isEmpty() && remainder.degree() >= p.degree())
        remainder = remainder.Xor(p.shiftLeft(remainder.degree() - p.degree()));
    return remainder;
}

Polynomial Polynomial::gcd(const Polynomial &p) const {
    Polynomial a = *this;
    for (Polynomial b = p; !b.isEmpty();)
        a = std::exchange(b, a.mod(b));
    return a;
}

Polynomial Polynomial::shiftLeft(int64_t k) const {
    Polynomial result;
    for (const int64_t term : degrees)
        result.degrees.insert(result.degrees.end(), term + k);
    return result;
}

Bytes Polynomial::toBigInteger() const {
    // Degree 8 needs two bytes; zero still gets one.
    Bytes number(size_t(std::max<int64_t>(degree(), 0) / 8 + 1));
    for (const int64_t k : degrees)
        if (k >= 0)
            number[number.size() - 1 - size_t(k / 8)] |= uint8_t(1 << k % 8);
    return number;
}

std::string Polynomial::toHexString() const {
    const std::string digits = ToHex(toBigInteger(), LetterCase::Upper);
    // Drops a single leading zero digit: "0A" becomes "A", and zero is "0", not empty.
    return digits.substr(digits[0] == '0');
}

std::string Polynomial::toPolynomialString() const {
    std::vector<std::string> terms;
    for (const int64_t k : degrees)
        terms.push_back(k == 0 ? "1" : "x^" + std::to_string(k));
    return Join(" + ", terms);
}

}
