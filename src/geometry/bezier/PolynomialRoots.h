// Real roots of polynomials up to the third degree; coefficients from the lowest power up.
#pragma once

#include <array>
#include <span>

class PolynomialRoots {
 public:
  const double* begin() const { return m_roots.data(); }
  const double* end() const { return begin() + m_count; }
  int size() const { return m_count; }
  double operator[](int index) const { return m_roots[index]; }
  void Add(double root) { m_roots[m_count++] = root; }

 private:
  std::array<double, 3> m_roots{};
  int m_count = 0;
};

// In no order; a double root comes once. Highest powers with a coefficient of at most 1e-8 do not count. A constant, or
// more than four coefficients, have none.
PolynomialRoots ZR_SolvePolynomial(std::span<const double> coefficients);
