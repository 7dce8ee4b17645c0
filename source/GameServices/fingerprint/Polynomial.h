#pragma once

#include "Foundation/Bytes.h"

#include <set>

namespace gs::fingerprint {

template <typename T>
class Arithmetic {
public:
    virtual T add(const T &p) const = 0;
    virtual T subtract(const T &p) const = 0;
    virtual T multiply(const T &p) const = 0;
    virtual T And(const T &p) const = 0;
    virtual T Or(const T &p) const = 0;
    virtual T Xor(const T &p) const = 0;
    virtual T mod(const T &p) const = 0;
    virtual T gcd(const T &p) const = 0;

protected:
    ~Arithmetic() = default;
};

// A polynomial over GF(2): each power of x is in it or not, and adding is the same as subtracting. It never changes.
class Polynomial final : public Arithmetic<Polynomial> {
public:
    static constexpr int64_t Q = 2;
    static Polynomial X() { return createFromLong(2); }
    static Polynomial ONE() { return createFromLong(1); }

    // Zero.
    Polynomial() = default;
    // The bits are the coefficients.
    static Polynomial createFromLong(int64_t l);

    int64_t degree() const { return isEmpty() ? -1 : *degrees.begin(); }
    bool isEmpty() const { return degrees.empty(); }
    bool hasDegree(int64_t k) const { return degrees.contains(k); }

    Polynomial add(const Polynomial &p) const override { return Xor(p); }
    Polynomial subtract(const Polynomial &p) const override { return Xor(p); }
    Polynomial multiply(const Polynomial &p) const override;
    Polynomial And(const Polynomial &p) const override;
    Polynomial Or(const Polynomial &p) const override;
    Polynomial Xor(const Polynomial &p) const override;
    // Returns this polynomial if p is zero.
    Polynomial mod(const Polynomial &p) const override;
    Polynomial gcd(const Polynomial &p) const override;
    Polynomial shiftLeft(int64_t k) const;

    // The number whose bits are the coefficients, most significant byte first.
    Bytes toBigInteger() const;
    std::string toHexString() const;
    // "x^53 + x^1 + 1"
    std::string toPolynomialString() const;
    std::string ToString() const { return toPolynomialString(); }

    // Compares the numbers that toBigInteger returns.
    int CompareTo(const Polynomial &p) const { return degrees < p.degrees ? -1 : degrees == p.degrees ? 0 : 1; }
    friend bool operator==(const Polynomial &a, const Polynomial &b) { return a.degrees == b.degrees; }

private:
    using ReverseComparator = std::greater<>;

    std::set<int64_t, ReverseComparator> degrees;
};

}
