#pragma once

// The grade that colours tanks, equipment, items, crew, enemies and missions.
enum class QualityType : int { White = 1, Green, Blue, Purple, Orange, Red };
