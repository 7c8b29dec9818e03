#pragma once
#include <cmath>

// Points, directions and colours of the modelled pictures. x runs forward, y up, z to the right.
struct Vector {
  float x = 0, y = 0, z = 0;
};

inline Vector operator+(Vector a, Vector b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline Vector operator-(Vector a, Vector b) {
  return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline Vector operator*(Vector a, Vector b) {
  return {a.x * b.x, a.y * b.y, a.z * b.z};
}
inline Vector operator*(Vector a, float s) {
  return {a.x * s, a.y * s, a.z * s};
}
inline Vector& operator+=(Vector& a, Vector b) {
  return a = a + b;
}
inline float dot(Vector a, Vector b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}
inline Vector cross(Vector a, Vector b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float length(Vector a) {
  return std::sqrt(dot(a, a));
}
inline Vector unit(Vector a) {
  const float l = length(a);
  return l > 0 ? a * (1 / l) : a;
}
inline Vector mix(Vector a, Vector b, float t) {
  return a + (b - a) * t;
}

inline float smooth(float from, float to, float x) {
  const float t = std::fmin(1.f, std::fmax(0.f, (x - from) / (to - from)));
  return t * t * (3 - 2 * t);
}

// Cloudy noise from 0 to 1, the same for the same place.
float noise(Vector p);
float clouds(Vector p, int octaves);
float random(int a, int b = 0);
