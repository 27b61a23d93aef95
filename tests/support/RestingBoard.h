#pragma once
#include <string>

// Checks every cell and piece of a board on which nothing moves and no effect runs: no mark is left, and each piece is
// visible, unscaled, in its place and behind the board's frame.
void CheckRestingBoard();

// Lists what keeps the board from coming to rest.
std::string DescribeHang();
