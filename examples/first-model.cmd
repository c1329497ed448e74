% A new model gets a title and a service life from July 1995 on, first of 30 years, then of 25.
SET TITLE 'Jacket A, row B' ;
DEFINE SERVICE-LIFE 1995.5 2025.5
DEFINE SERVICE-LIFE : $1995.5 + 25$
