% How often a sea load exceeds the strength, and how likely it does within a storm of 20 minutes. Run it
% with the menus of engine-menus.txt, which tells how, on a new model. Every command must work as it
% stands; the comments give the true values.

% A stationary normal process, and how fast it changes: both with deviation 1.
CREATE VARIABLE LOAD 'Load' DISTRIBUTION Normal Mean-StD '0' '1'
CREATE VARIABLE SPEED 'Its change in a minute' DISTRIBUTION Normal Mean-StD '0' '1'
ASSIGN CONTINUOUS-PROCESS TIME-DERIVATIVE LOAD SPEED
ASSIGN CONTINUOUS-PROCESS DURATION 20

% By the formula of Rice exp(-3**2 / 2) / (2 pi) = 1.76805E-03 crossings of the level 3 in a minute.
RUN CONTINUOUS-PROCESS CROSSING-RATE SINGLE-EVENT LOAD > 3

% 0.0013499 at the start, and 20 minutes with as many crossings: 3.60922E-02.
RUN CONTINUOUS-PROCESS FIRST-PASSAGE-PROBABILITY SINGLE-EVENT LOAD > 3

% The strength wears: 4 - 0.05 t. The mean of six times is 5.77494E-04 in a minute.
CREATE VARIABLE TIME 'Minutes' TIME
ASSIGN CONTINUOUS-PROCESS STARTING-TIME 0
CREATE FUNCTION LEFT 'What is left' FORMULA ( ONLY 'S' 'Load' 'T' 'Time' ) ( '4 - 0.05*T - S' )
CREATE VARIABLE MARGIN ' ' FUNCTION LEFT 'LOAD' 'TIME'
RUN CONTINUOUS-PROCESS CROSSING-RATE SINGLE-EVENT MARGIN < 0

% A strength that is uncertain, but stays as it is: exp(-25 / 4) / (2 pi sqrt(2)) = 2.17252E-04.
CREATE VARIABLE STRENGTH 'Strength' DISTRIBUTION Normal Mean-StD '5' '1'
CREATE VARIABLE RESERVE ' ' FUNCTION Difference 'STRENGTH' 'LOAD'
RUN CONTINUOUS-PROCESS CROSSING-RATE SINGLE-EVENT RESERVE < 0
PRINT RESULT SUMMARY
