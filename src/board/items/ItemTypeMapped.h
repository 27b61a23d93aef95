#pragma once
#include "engine/base/Describe.h"

// The short codes by which level texts name items. Letter case matters.
// clang-format off
enum class ItemTypeMapped {
  N = 0,
  // Chosen at random when the level begins or the piece appears
  X = 1, XA = 2, XB = 3, XC = 4, XD = 5, XE = 6,
  // Pieces
  G = 1001, Y = 1002, B = 1003, R = 1004, P = 1005,
  Pr = 1006, RV = 1007, RH = 1008, Bo = 1009,
  CBG = 1010, CBY = 1011, CBB = 1012, CBR = 1013, CBP = 1014,
  Bi = 1015, LB = 1016, Ba = 1017, SB = 1018,
  BR = 1019, BG = 1020, BB = 1021, BP = 1022, BY = 1023,
  BSP = 1024, OSP = 1025, SP = 1026, EP = 1027, LBu = 1028,
  PBR = 1030, PBG = 1031, PBB = 1032, PBP = 1033, PBY = 1034,
  CP = 1035, CBC = 1036, RB = 1037,
  LBR = 1038, LBG = 1039, LBB = 1040, LBP = 1041, LBY = 1042,
  CPU = 1043, C = 1044,
  // Shields
  SBu = 2001, SC = 2002, SG = 2003, SLC = 2004, Scu = 2005,
  // Obstacles
  OB = 3001, OLB = 3002, OH = 3004, OPS = 3005, ORS = 3006, OI = 3007,
  OCBR = 3008, OCBG = 3009, OCBB = 3010, OCBP = 3011, OCBY = 3012,
  OCa = 3013, OS = 3014, ORB = 3015, OBH = 3016, OV = 3017, OCM = 3018,
  OSo = 3019, OT = 3020, ODCT = 3021, OLP = 3022,
  // Ends of teleports
  NTI = 4001, NTO = 4002,
  // Missions for whole families
  CBo = 5001, CBa = 5002, CLB = 5003, CPB = 5004, BPA = 5005
};
// clang-format on
BOOST_DESCRIBE_ENUM(ItemTypeMapped, N, X, XA, XB, XC, XD, XE, G, Y, B, R, P, Pr, RV, RH, Bo, CBG, CBY, CBB, CBR, CBP,
                    Bi, LB, Ba, SB, BR, BG, BB, BP, BY, BSP, OSP, SP, EP, LBu, PBR, PBG, PBB, PBP, PBY, CP, CBC, RB,
                    LBR, LBG, LBB, LBP, LBY, CPU, C, SBu, SC, SG, SLC, Scu, OB, OLB, OH, OPS, ORS, OI, OCBR, OCBG, OCBB,
                    OCBP, OCBY, OCa, OS, ORB, OBH, OV, OCM, OSo, OT, ODCT, OLP, NTI, NTO, CBo, CBa, CLB, CPB, BPA)
